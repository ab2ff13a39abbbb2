<?xml version="1.0" encoding="UTF-8"?>
<!-- Mostra una fattura elettronica quando nella cartella del database mancano i fogli di stile ufficiali. -->
<xsl:stylesheet version="1.0" xmlns:xsl="http://www.w3.org/1999/XSL/Transform">
  <xsl:output method="html" encoding="UTF-8" doctype-system="about:legacy-compat"/>
  <xsl:decimal-format name="it" decimal-separator="," grouping-separator="." NaN=""/>

  <xsl:template match="/">
    <html lang="it">
      <head>
        <title>Fattura elettronica</title>
        <style>
          body { font: 14px/1.4 Helvetica, Arial, sans-serif; color: #222; max-width: 56em; margin: 2em auto }
          h1 { font-size: 1.4em; margin-top: 1.2em } h2 { font-size: 1em; margin: 1.4em 0 .3em; color: #24508f }
          table { width: 100%; border-collapse: collapse } td, th { padding: .3em .5em; vertical-align: top; text-align: left }
          th { background: #e8edf5 } td { border-bottom: 1px solid #ddd } .n { text-align: right; white-space: nowrap }
          .nota { color: #666; font-size: .85em; margin-top: 2em }
        </style>
      </head>
      <body>
        <table>
          <tr><th width="50%">Cedente / prestatore</th><th>Cessionario / committente</th></tr>
          <tr>
            <td><xsl:apply-templates select="//FatturaElettronicaHeader/CedentePrestatore"/></td>
            <td><xsl:apply-templates select="//FatturaElettronicaHeader/CessionarioCommittente"/></td>
          </tr>
        </table>
        <xsl:apply-templates select="//FatturaElettronicaBody"/>
        <p class="nota">
          Formato <xsl:value-of select="//DatiTrasmissione/FormatoTrasmissione"/>,
          invio <xsl:value-of select="//DatiTrasmissione/ProgressivoInvio"/>,
          destinatario <xsl:value-of select="//DatiTrasmissione/CodiceDestinatario"/>.
          Copia di cortesia dei dati principali: fa fede il file XML.
        </p>
      </body>
    </html>
  </xsl:template>

  <xsl:template match="CedentePrestatore | CessionarioCommittente">
    <xsl:for-each select="DatiAnagrafici">
      <b><xsl:value-of select="concat(Anagrafica/Denominazione, Anagrafica/Cognome, ' ', Anagrafica/Nome)"/></b>
      <xsl:for-each select="IdFiscaleIVA"><br/>Partita IVA <xsl:value-of select="concat(IdPaese, IdCodice)"/></xsl:for-each>
      <xsl:for-each select="CodiceFiscale"><br/>Codice fiscale <xsl:value-of select="."/></xsl:for-each>
    </xsl:for-each>
    <xsl:for-each select="Sede">
      <br/><xsl:value-of select="concat(Indirizzo, ' ', NumeroCivico)"/>
      <br/><xsl:value-of select="concat(CAP, ' ', Comune, ' ', Provincia, ' ', Nazione)"/>
    </xsl:for-each>
  </xsl:template>

  <xsl:template match="FatturaElettronicaBody">
    <xsl:variable name="documento" select="DatiGenerali/DatiGeneraliDocumento"/>
    <h1>
      <xsl:choose>
        <xsl:when test="$documento/TipoDocumento = 'TD01'">Fattura</xsl:when>
        <xsl:when test="$documento/TipoDocumento = 'TD04'">Nota di credito</xsl:when>
        <xsl:when test="$documento/TipoDocumento = 'TD05'">Nota di debito</xsl:when>
        <xsl:when test="$documento/TipoDocumento = 'TD06'">Parcella</xsl:when>
        <xsl:otherwise>Documento <xsl:value-of select="$documento/TipoDocumento"/></xsl:otherwise>
      </xsl:choose>
      <xsl:value-of select="concat(' n. ', $documento/Numero, ' del ')"/>
      <xsl:apply-templates select="$documento/Data" mode="data"/>
    </h1>
    <p><xsl:for-each select="$documento/Causale"><xsl:value-of select="."/><br/></xsl:for-each></p>
    <xsl:for-each select="DatiGenerali/*/CodiceCIG"><p>CIG <xsl:value-of select="."/></p></xsl:for-each>
    <table>
      <tr>
        <th>Descrizione</th><th class="n">Quantità</th><th class="n">Prezzo</th><th class="n">Totale</th>
        <th class="n">IVA %</th>
      </tr>
      <xsl:for-each select="DatiBeniServizi/DettaglioLinee">
        <tr>
          <td><xsl:value-of select="Descrizione"/></td>
          <td class="n"><xsl:apply-templates select="Quantita" mode="numero"/></td>
          <td class="n"><xsl:apply-templates select="PrezzoUnitario" mode="numero"/></td>
          <td class="n"><xsl:apply-templates select="PrezzoTotale" mode="numero"/></td>
          <td class="n"><xsl:apply-templates select="AliquotaIVA" mode="numero"/></td>
        </tr>
      </xsl:for-each>
    </table>
    <h2>Riepilogo in <xsl:value-of select="$documento/Divisa"/></h2>
    <table>
      <xsl:apply-templates mode="voce" select="$documento/DatiCassaPrevidenziale/ImportoContributoCassa"/>
      <xsl:apply-templates mode="voce" select="DatiBeniServizi/DatiRiepilogo/*[self::ImponibileImporto or self::Imposta]"/>
      <xsl:apply-templates mode="voce" select="$documento/DatiBollo/ImportoBollo | $documento/DatiRitenuta/ImportoRitenuta"/>
      <xsl:apply-templates mode="voce" select="$documento/ImportoTotaleDocumento"/>
    </table>
    <xsl:if test="DatiPagamento">
      <h2>Pagamento</h2>
      <table>
        <tr><th>Modalità</th><th>IBAN</th><th>Scadenza</th><th class="n">Importo</th></tr>
        <xsl:for-each select="DatiPagamento/DettaglioPagamento">
          <tr>
            <td><xsl:value-of select="ModalitaPagamento"/></td>
            <td><xsl:value-of select="IBAN"/></td>
            <td><xsl:apply-templates select="DataScadenzaPagamento" mode="data"/></td>
            <td class="n"><xsl:apply-templates select="ImportoPagamento" mode="numero"/></td>
          </tr>
        </xsl:for-each>
      </table>
    </xsl:if>
    <xsl:for-each select="Allegati"><p>Allegato: <xsl:value-of select="NomeAttachment"/></p></xsl:for-each>
  </xsl:template>

  <xsl:template match="*" mode="voce">
    <tr>
      <td>
        <xsl:choose>
          <xsl:when test="self::ImportoContributoCassa">Contributo della cassa previdenziale</xsl:when>
          <xsl:when test="self::ImponibileImporto">Imponibile <xsl:value-of select="../Natura"/></xsl:when>
          <xsl:when test="self::Imposta">
            IVA <xsl:apply-templates select="../AliquotaIVA" mode="numero"/> %
            <xsl:if test="../EsigibilitaIVA = 'S'">(scissione dei pagamenti)</xsl:if>
          </xsl:when>
          <xsl:when test="self::ImportoBollo">Bollo</xsl:when>
          <xsl:when test="self::ImportoRitenuta">Ritenuta</xsl:when>
          <xsl:otherwise><b>Totale del documento</b></xsl:otherwise>
        </xsl:choose>
      </td>
      <td class="n"><xsl:apply-templates select="." mode="numero"/></td>
    </tr>
  </xsl:template>

  <xsl:template match="*" mode="numero">
    <xsl:value-of select="format-number(., '#.##0,00######', 'it')"/>
  </xsl:template>

  <xsl:template match="*" mode="data">
    <xsl:value-of select="concat(substring(., 9, 2), '/', substring(., 6, 2), '/', substring(., 1, 4))"/>
  </xsl:template>
</xsl:stylesheet>
