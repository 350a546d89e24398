/*
 * A server reported as outdated during a chord activity brings up "Play on" only once the learner
 * has left the activity.
 */
namespace Tirro.Tests;

public sealed class OutdatedServerTests : ApplicationTest
{
    [Fact]
    public void ReportsAnOutdatedServerAfterTheActivity()
    {
        Open("practice/chord/m1?chords=C");
        Cloud.ReportOutdated("The server is too old.");
        Host.Step(60);
        Assert.Null(Host.Stage.Scenes.Find("Play on"));
        RouterSingleton.GoBack();
        Host.WaitFor("Play on");
    }
}
