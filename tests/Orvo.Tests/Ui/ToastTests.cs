using Orvo.UI;
using Tirro.UI;

namespace Orvo.Tests.Ui;

public sealed class ToastTests : StageTest
{
    public ToastTests()
    {
        Show();
        Host.Stage.Scenes.Load("Toasts", ToastLayer.Build());
        Host.Step(2);
    }

    private IEnumerable<string> Shown => Host.Stage.Scenes.FindAll<Toast>().Select(t => t.ToastText.Text);

    private void Say(string message, bool replaces = true)
    {
        ToastManager.Show(message, replacePrevious: replaces);
        Host.WaitUntil(() => Shown.Contains(message));
    }

    [Fact]
    public void AToastGoesByItselfAndANewOneTakesItsPlace()
    {
        Say("one");
        Say("two", replaces: false);
        Host.Step(30);
        Assert.Equal(["one", "two"], Shown);
        Say("three");
        Host.Step(30);
        Assert.Equal(["one", "three"], Shown);
        Host.Step(60 * 3);
        Assert.Empty(Shown);
    }
}
