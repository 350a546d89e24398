using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>A panel that shows whether the learner is heard, with a message and a level. It is green while the
/// microphone can hear, and else grey.</summary>
internal sealed class InputLevelBar
{
    public const float Height = 72;

    private const float TextLeft = 56;

    private readonly RoundedImage _background = new() { Radius = Cards.Radius };
    private readonly Icon _icon = new();
    private readonly SceneObject _bar = Progress.Bar(Anchored.Bottom(6, 18), 0, "icon-success", Colour.White);

    public InputLevelBar()
    {
        _bar.Rect.SetOffsets(new(TextLeft, 18), new(-16, 24));
        Bar = _bar.GetOrAdd<ProgressBar>();
        Message.MinSize = 12;
    }

    public TextLabel Message { get; } = Parts.Label("", "Title 3", vertical: VerticalAlignment.Middle);

    public ProgressBar Bar { get; }

    /// <summary>Adds the parts of the panel to an object, and returns the object.</summary>
    public SceneObject AddTo(SceneObject parent) => parent.With(_background).With(
        new SceneObject("Icon") { Anchored.Left(16, 27, 27), _icon }, new("Words") { Message }, _bar);

    /// <summary>Shows the microphone's state.</summary>
    /// <param name="isHearing">Whether the learner can be heard.</param>
    /// <param name="hasBar">Whether to show the level below the text.</param>
    /// <param name="buttonsWidth">The width to leave free for buttons.</param>
    public void Show(bool isHearing, bool hasBar, float buttonsWidth = 0)
    {
        _background.Colour = Theme.Colour(isHearing ? "surface-success" : "surface-sunken");
        _icon.Shape = Theme.Icon(isHearing ? "microphone" : "microphone-off");
        _icon.Colour = Theme.Colour(isHearing ? "text-success-darker" : "mic-off");
        Message.Colour = Theme.Colour(isHearing ? "text-success-darker" : "text-secondary");
        _bar.Active = hasBar;
        Message.Rect.SetOffsets(new(TextLeft, hasBar ? 18 : 0), new(-16 - buttonsWidth, 0));
    }
}
