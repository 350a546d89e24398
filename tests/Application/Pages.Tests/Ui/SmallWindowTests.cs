/*
 * Opens pages in the running application, then measures labels and toasts in world coordinates. Y
 * grows upwards there: the tests take corner 0 of a rectangle for its bottom and corner 1 for its
 * top. After a resize, a toast or a change of page, the host steps on before anything is measured,
 * so that layout and movement can settle.
 */
using Tirro.Levels;
using Tirro.Model;
using Tirro.UI;

namespace Pages.Tests;

/// <summary>Pages in windows that are almost too small for them.</summary>
public sealed class SmallWindowTests : ApplicationTest
{
    private const float MinCapHeight = 10.9f;

    [Theory]
    [InlineData("karaoke/101/player/")]
    [InlineData("practice/strum/8-1?bpm=60")]
    [InlineData("video/?id=101")]
    [InlineData("practice/chordminute/?chords=C,G7")]
    public void EveryTextIsLargeEnoughToRead(string address)
    {
        Open(address);
        foreach (var (width, height) in new[] { (900, 600), (360, 640), (844, 390) })
        {
            Host.Resize(width, height);
            Host.Step(30);
            // A chord's name is scaled to its ball.
            var texts = Host.Stage.Scenes.FindAll<TextLabel>()
                .Where(static text => text.Text.Length > 0 && text.Object.GetAbove<ChordBall>() is null)
                .Where(static text => text.Rect.ToWorld.M11 > 0).ToArray();
            // Without this, a page that shows no text would pass the next check.
            Assert.NotEmpty(texts);
            // A label's cap height divided by this one, times its world scale, is what must reach
            // MinCapHeight.
            var whole = new TextLayout("M", new(1)).CapHeight;
            Assert.Empty(texts.Where(text => text.Layout.CapHeight / whole * text.Rect.ToWorld.M11 < MinCapHeight)
                .Select(static text => text.Text));
        }
    }

    [Fact]
    public void NoToastCoversTheBackButton()
    {
        Open("karaoke/102/results/");
        var back = Host.Find("back").Rect.WorldCorners()[0].Y;
        ToastManager.Show("Something to know");
        Host.WaitFor("Toast");
        Host.Step(30);
        Assert.True(TopOf("Toast") <= back);
        Host.Find("Progress toast").Get<ProgressionToast>()!.ShowToast(new(
            ProgressionCategory.Chords, new(3, 100, 0, 100), new(3, 150, 50, 100)));
        Host.WaitFor("Gain");
        Host.Step(40);
        Assert.True(TopOf("Earned") <= back);

        float TopOf(string name) => Host.Find(name).Rect.WorldCorners()[1].Y;
    }

    [Fact]
    public void AToastLiesAboveTheNavigationBarOnlyWhereItIsShown()
    {
        Open("settings/");
        // The long duration keeps this one toast alive through both measurements.
        ToastManager.Show("Something to know", position: ToastPosition.Bottom, duration: 60);
        Host.WaitFor("Toast");
        Host.Step(30);
        Assert.Equal(0, BottomOfToast(), 1f);
        // The toast is already shown when the page changes, so it has to move up by the height of
        // the bar.
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        Assert.Equal(PageFrame.BarHeight, BottomOfToast(), 1f);

        float BottomOfToast() => Host.Find("Toast").Rect.WorldCorners()[0].Y;
    }
}
