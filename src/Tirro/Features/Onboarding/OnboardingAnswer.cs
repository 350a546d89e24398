using Tirro.UI;

namespace Tirro.Onboarding;

/// <summary>An answer to a question of the onboarding. It builds itself from its properties, with an icon, a text and a
/// check mark.</summary>
public sealed class OnboardingAnswer : Component
{
    private const float Height = 72;
    private const float CompactHeight = 56;
    private const float Radius = 20;
    private const float TileSize = 48;
    private const float MarkSize = 26;
    private const float MarkMargin = 16;

    private readonly LayoutElement _layout = new() { Preferred = new(-1, Height) };

    /// <summary>Makes the answer lower than usual, for a low window.</summary>
    public bool IsCompact
    {
        set => _layout.Preferred = new(-1, value ? CompactHeight : Height);
    }

    public string Text { get; set; } = "";

    public string Icon { get; set; } = "";

    public string IconColour { get; set; } = "icon-primary";

    /// <summary>The stored value, if it differs from the text.</summary>
    public string Value { get; set; } = "";

    protected override void WakeStep()
    {
        RoundedImage background = new() { Radius = Radius, Colour = Theme.Colour("blue/50") };
        Ring checkmarkHolder = new() { Thickness = 2, Colour = Theme.Colour("border-strong") };
        var label = Parts.Label(Text, "Title 2", vertical: VerticalAlignment.Middle);
        var checkmark = BuildCheckmark();
        Object.Add(_layout);
        Object.Add(background);
        Object.With(
            BuildTile(), new("Text") { Anchored.Inside(Icon.Length > 0 ? 74 : 20, 0, 56, 0), label },
            new("Holder") { Anchored.Right(MarkMargin, MarkSize, MarkSize), checkmarkHolder }, checkmark);
        Object.Add(new OnboardingButton
        {
            Step = Object.GetAbove<OnboardingStep>(),
            SelectionText = label, ButtonColor = background, Checkmark = checkmark,
            CheckmarkHolder = checkmarkHolder, OverrideValue = Value,
        });
        // Both look for the button on their object when they are added, so they come after it.
        Object.Add(new FocusRing { Radius = Radius });
        Object.Add(new HoverShade { Radius = Radius });
    }

    private SceneObject BuildTile()
    {
        SceneObject tile = new("Tile", active: Icon.Length > 0)
        {
            Anchored.Left(12, TileSize, TileSize), new RoundedImage { Radius = 14 },
        };
        return Icon.Length > 0 ? tile.With(Parts.Icon(Icon, Anchored.Middle(24, 24), IconColour)) : tile;
    }

    private static SceneObject BuildCheckmark() => new("Chosen", active: false)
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
