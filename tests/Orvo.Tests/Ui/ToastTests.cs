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

    private void ShowToast(string message, bool replaces = true)
    {
        ToastManager.Show(message, replacePrevious: replaces);
        Host.WaitUntil(() => Shown.Contains(message));
    }

    [Fact]
    public void AToastClosesByItselfOrIsReplaced()
    {
        ShowToast("one");
        ShowToast("two", replaces: false);
        Host.Step(30);
        Assert.Equal(["one", "two"], Shown);
        ShowToast("three");
        Host.Step(30);
        Assert.Equal(["one", "three"], Shown);
        Host.Step(60 * 3);
        Assert.Empty(Shown);
    }

    [Fact]
    public void ALongToastStaysLonger()
    {
        const string explanation = "Complete the previous steps, one after the other, to unlock this lesson!";
        ShowToast(explanation);
        Host.Step(60 * 5);
        Assert.Equal([explanation], Shown);
        Host.Step(60 * 3);
        Assert.Empty(Shown);
    }

    [Theory]
    [InlineData(30)]
    [InlineData(10)]
    public void ATapClosesAToast(int frames)
    {
        ShowToast("one");
        // The toast may still be moving in.
        Host.Step(frames);
        Host.Click("Body");
        Host.Step(5);
        // A second tap doesn't interrupt the animation.
        Host.Click("Body");
        Host.Step(2);
        Assert.Equal(["one"], Shown);
        Host.Step(25);
        Assert.Empty(Shown);
    }

    /// <summary>Also covers a change of the page while the toast is shown.</summary>
    [Fact]
    public void AToastStaysAboveThePageFooter()
    {
        SceneObject foot = new("Foot") { Anchored.Bottom(171), new PageFooter() }, nowhere = new("Nowhere")
        {
            Anchored.Hidden(), new PageFooter(),
        };
        Page.Add(foot);
        Page.Add(nowhere);
        ToastManager.Show("one", position: ToastPosition.Bottom);
        Host.WaitUntil(() => Shown.Any());
        Host.Step(30);
        Assert.Equal(171 + 16, LowerEdge);
        foot.Active = false;
        Host.Step(2);
        Assert.Equal(16, LowerEdge);
    }

    private float LowerEdge => Host.Find("Body").Rect.WorldCorners()[0].Y;
}
