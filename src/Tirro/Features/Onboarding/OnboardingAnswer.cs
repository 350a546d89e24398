using Tirro.UI;

namespace Tirro.Shell;

/// <summary>Builds an answer of the onboarding, with an icon, a text and a check mark.</summary>
public sealed class OnboardingAnswer : Component
{
    private const float Height = 72;
    private const float CompactHeight = 56;
    private const float Radius = 20;
    private const float TileSize = 48;
    private const float MarkSize = 26;
    private const float MarkMargin = 16;

    private readonly LayoutElement _room = new() { Preferred = new(-1, Height) };

    /// <summary>Whether the answer is lower than usual, for a low window.</summary>
    public bool IsCompact
    {
        set => _room.Preferred = new(-1, value ? CompactHeight : Height);
    }

    public string Text { get; set; } = "";

    public string Icon { get; set; } = "";

    public string IconColour { get; set; } = "icon-primary";

    /// <summary>The stored value, if it differs from the text.</summary>
    public string Value { get; set; } = "";

    protected override void WakeStep()
    {
        RoundedImage ground = new() { Radius = Radius, Colour = Theme.Colour("blue/50") };
        Ring holder = new() { Thickness = 2, Colour = Theme.Colour("border-strong") };
        var label = Parts.Label(Text, "Title 2", vertical: VerticalAlignment.Middle);
        var chosen = Chosen();
        Object.Add(_room);
        Object.Add(ground);
        Object.With(
            Tile(), new("Text") { Anchored.Inside(Icon.Length > 0 ? 74 : 20, 0, 56, 0), label },
            new("Holder") { Anchored.Right(MarkMargin, MarkSize, MarkSize), holder }, chosen);
        Object.Add(new OnboardingButton
        {
            Step = Object.GetAbove<OnboardingStep>(), SelectionText = label, ButtonColor = ground, Checkmark = chosen,
            CheckmarkHolder = holder, OverrideValue = Value,
        });
        // They react to the control that was just added.
        Object.Add(new FocusRing { Radius = Radius });
        Object.Add(new HoverShade { Radius = Radius });
    }

    private SceneObject Tile()
    {
        SceneObject tile = new("Tile", active: Icon.Length > 0)
        {
            Anchored.Left(12, TileSize, TileSize), new RoundedImage { Radius = 14 },
        };
        return Icon.Length > 0 ? tile.With(Parts.Icon(Icon, Anchored.Middle(24, 24), IconColour)) : tile;
    }

    private static SceneObject Chosen() => new("Chosen", active: false)
    {
        RectNode.Fill(),
        new RoundedImage
        {
            Colour = Colour.Clear, Radius = Radius, Border = 2, BorderColour = Theme.Colour("icon-success"),
            IsHitTestVisible = false,
        },
        new SceneObject("Mark")
        {
            Anchored.Right(MarkMargin, MarkSize, MarkSize),
            new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("icon-success") },
            Parts.Icon("check", Anchored.Middle(18, 18), "white/default"),
        },
    };
}
