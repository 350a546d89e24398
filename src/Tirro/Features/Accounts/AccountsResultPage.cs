using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>Covers the page with a success message for as long as it takes to read. A click ends it earlier.</summary>
public sealed class AccountsResultPage : Behaviour
{
    private readonly Group _transparency = new() { Alpha = 0 };
    private readonly TextLabel _title = Parts.Label("", "Heading 1", align: HorizontalAlignment.Center);
    private readonly TextLabel _text = Parts.Label("", "Body 1", align: HorizontalAlignment.Center);
    private Sequence? _sequence;
    private Sequence? _dismissSequence;

    public AccountsResultPage() => Panel = new("Result", active: false)
    {
        RectNode.Fill(), _transparency, this, PageFrame.Background(),
        new Button { IsPointerOnly = true, Clicked = { FinishAnim } },
        new SceneObject("Content")
        {
            Anchored.Inside(0, 180, 0, 0), new VerticalGroup { Spacing = 16, Alignment = new(0.5f, 1) },
            new ReadingWidth(), Pictures.Medal(Anchored.Middle(128, 128), "check", "success gradient")
                .With(new LayoutElement { Preferred = new(128, 128) }),
            new SceneObject("Title") { _title }, new SceneObject("Words") { _text },
        },
    };

    /// <summary>The seconds in which the message appears, and disappears.</summary>
    public float FadeDuration { get; init; } = 0.2f;

    /// <summary>The seconds for which the message stays. Each text sets it anew.</summary>
    public float ShowDuration { get; set; } = 2;

    /// <summary>Raised when the message begins to disappear.</summary>
    public SceneEvent OnFadeComplete { get; } = new();

    internal SceneObject Panel { get; }

    public void Present(string title, string text)
    {
        _title.Text = title;
        _text.Text = text;
        ShowDuration = ToastManager.SecondsToRead(title + text);
        Present();
    }

    public void Present()
    {
        _sequence?.Kill();
        _dismissSequence?.Kill();
        _dismissSequence = null;
        _transparency.Alpha = 0;
        Panel.Active = true;
        _sequence = new Sequence(this).Append(Fade(1)).Wait(FadeDuration + ShowDuration).Call(OnFadeComplete.Raise)
            .Append(Fade(0)).Call(Hide);
    }

    /// <summary>Ends the message early.</summary>
    public void FinishAnim()
    {
        _sequence?.Kill();
        OnFadeComplete.Raise();
        if (_dismissSequence is not null)
            return;
        _dismissSequence = new Sequence(this).Append(Fade(0)).Call(Hide);
    }

    private Tween Fade(float to) => _transparency.TweenAlpha(to, FadeDuration);

    private void Hide() => Panel.Active = false;
}
