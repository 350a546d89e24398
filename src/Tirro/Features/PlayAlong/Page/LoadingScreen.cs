using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Covers a page while its content loads, and shows an error if that fails.</summary>
internal sealed class LoadingScreen : Behaviour
{
    private const float FadeSeconds = 0.2f;
    private const float FirstButtonY = -90;
    private const float SecondButtonY = -154;

    private readonly Group _group = new();
    private readonly BusyIndicator _busyIndicator = new();
    private readonly TextLabel _errorText =
        Parts.Label("", "Heading 3", "text-primary", HorizontalAlignment.Center, VerticalAlignment.Middle);
    private readonly SceneObject _icon = new("Sign", active: false)
    {
        Anchored.Middle(84, 84, y: 90),
        new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("coral/100") },
        Parts.Icon("songs", Anchored.Middle(40, 40), "coral/500"),
    };

    private readonly SceneObject _retryButton;
    private readonly SceneObject _backButton;
    private Action? _retry;

    private LoadingScreen(Action leave)
    {
        _errorText.MinSize = 14;
        _retryButton = Buttons.Primary(
            "Try again", () => _retry?.Invoke(), Anchored.Middle(200, Buttons.Height, y: FirstButtonY));
        _backButton = Buttons.Secondary("Back", leave, Anchored.Middle(200, Buttons.Height));
    }

    /// <summary>Builds the screen. The button that leaves the page appears with the strings, if loading takes
    /// long.</summary>
    public static LoadingScreen Build(string leaveText, Action leave)
    {
        LoadingScreen screen = new(leave);
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Loading", active: false)
        {
            RectNode.Fill(), screen, screen._group, new RoundedImage { Colour = Theme.Colour("surface-page") },
            new SceneObject("Strings", active: false)
            {
                Anchored.Middle(92, 92), screen._busyIndicator,
                Buttons.Secondary(leaveText, leave, Anchored.Middle(200, Buttons.Height, y: SecondButtonY)),
            },
            new SceneObject("Error") { Anchored.Middle(300, 80), screen._errorText }, screen._icon, screen._retryButton,
            screen._backButton,
        };
        return screen;
    }

    public void Show()
    {
        SetErrorText("");
        Stage.Running.Tweens.Kill(_group);
        Object.Active = true;
        _group.Alpha = 1;
        _group.IsHitTestVisible = true;
        _busyIndicator.Show();
    }

    public void Hide()
    {
        _busyIndicator.Hide();
        _group.IsHitTestVisible = false;
        _group.TweenAlpha(0, FadeSeconds).Completed(() => Object.Active = false);
    }

    /// <summary>Shows an error, with a button to try again unless <paramref name="retry"/> is null. An empty text
    /// clears the error.</summary>
    public void SetErrorText(string text, Action? retry = null)
    {
        _errorText.Text = text;
        _retry = retry;
        _retryButton.Active = retry is not null;
        _backButton.Rect.Position = new(0, retry is null ? FirstButtonY : SecondButtonY);
        _backButton.Active = _icon.Active = text.Length > 0;
        if (text.Length > 0)
            _busyIndicator.Hide();
    }
}
