/*
 * Checks how a ToastPresenter shows, replaces and hides messages, and how it words exceptions.
 * CreatePresenter puts a banner with a fade of 0.2 seconds and a toast of three seconds on the
 * stage. The tests then call Appear and Disappear, advance the frames and read the label and the
 * banner, which they share with the presenter through the fields.
 */
using Backend;
using Tirro.Accounts;
using Tirro.UI;

namespace Spare.Tests;

public sealed class ToastPresenterTests : StageTest
{
    private readonly TextLabel _text = new() { Text = "Finish the lesson before" };
    private readonly SceneObject _banner = new("Banner", active: false) { RectNode.Fill(), new Group() };

    private ToastPresenter CreatePresenter(ErrorMessageWrapper? errors = null)
    {
        AssetAnimationProperty fade = new(PropertyType.Opacity) { AppearDuration = 0.2f, DisappearDuration = 0.2f };
        SimpleAnimator animator = new() { AssetAnimationContainers = [_banner] };
        Icon icon = new();
        RoundedImage ground = new();
        ToastPresenter toast = new()
        {
            Message = _text, ToastDuration = 3, TransitionAnimator = animator, ErrorMessageWrapper = errors,
            Image = icon, Bg = ground,
            Configs =
            [
                new(ToastType.Success, Theme.Icon("check"), "white/default", "surface-dark"),
                new(ToastType.StreakTrack, Theme.Icon("flame"), "coral/500", "surface-white"),
            ],
        };
        _banner.Add(new AssetAnimationConfiguration { Asset = _banner, Props = [fade] });
        _banner.Add(animator);
        _banner.Add(toast);
        Show(_banner.With(
            new SceneObject("Text") { _text }, new SceneObject("Icon") { icon }, new SceneObject("Ground") { ground }));
        return toast;
    }

    [Fact]
    public void ANewMessageRestartsTheDuration()
    {
        var toast = CreatePresenter();
        toast.Appear();
        Host.Step(120);
        Assert.Equal("Finish the lesson before", _text.Text);
        toast.Appear("Three days in a row", "streaktrack");
        // At 60 frames a second, the 120 frames before and these 170 exceed the 180 of the first
        // toast. The banner is still visible only because the second message restarted the time.
        Host.Step(170);
        Assert.Equal(("Three days in a row", true, 1f), (_text.Text, _banner.Active, _banner.Get<Group>()!.Alpha));
        Assert.Equal(Theme.Colour("surface-white"), toast.Bg!.Colour);
        // This makes 200 frames since the second message, more than the 192 that three seconds and
        // the fade take.
        Host.Step(30);
        Assert.False(_banner.Active);
        toast.Appear("Again");
        // No frame has run since Appear, so this hides a toast that has only begun to appear.
        toast.Disappear();
        Host.Step(20);
        Assert.False(_banner.Active);
        toast.Appear("And again");
        Host.Step(20);
        toast.Disappear();
        // Twelve frames are the 0.2 seconds of the fade, so the next message arrives just as the
        // banner is about to go. It must stay active and become opaque again.
        Host.Step(12);
        toast.Appear("In the last frame of it");
        Host.Step(20);
        Assert.Equal((true, 1f), (_banner.Active, _banner.Get<Group>()!.Alpha));
    }

    [Theory]
    [InlineData("A network error (such as a timeout) has occurred.", "Network error. Please try again.")]
    [InlineData("Unknown error. Canceled.", "Canceled.")]
    [InlineData("the strings are wet", "the strings are wet")]
    public void ShowsErrorsInPlainWords(string error, string shown)
    {
        var toast = CreatePresenter(new());
        toast.Appear(new InvalidOperationException(error));
        Assert.Equal(shown, _text.Text);
        // The CloudException comes second, yet its message is expected rather than that of the
        // first inner exception.
        toast.Appear(new AggregateException(new IOException("first"), new CloudException(default, error)));
        Assert.Equal(shown, _text.Text);
        // With no CloudException inside, the expected text still comes from the second exception,
        // with a full stop added.
        toast.Appear(new AggregateException(new IOException("a string broke"), new IOException("Login failed")));
        Assert.Equal("Login failed.", _text.Text);
    }
}
