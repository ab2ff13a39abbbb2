#include "story/story.h"
#include "support/test_main.h"

void TestStoria::initTestCase()
{
    m_ufficio.emplace();
}

void TestStoria::init()
{
    if (m_interrotta)
        QSKIP("An earlier chapter has failed");
}

// No chapter ends with a message that nobody has read.
void TestStoria::cleanup()
{
    const auto allaFine = qScopeGuard([this] { m_interrotta |= QTest::currentTestFailed(); });
    QCOMPARE(m_ufficio->dialogo.detti().join(u'\n'), QString());
}

void TestStoria::cleanupTestCase()
{
    m_inLinea.reset();
    m_ufficio.reset();
}

PROVA(TestStoria)
