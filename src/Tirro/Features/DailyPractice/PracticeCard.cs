/*
 * Builds a tappable exercise card as a scene object that its owner fills later. Build creates the
 * component together with the objects that display its fields, so Setup only has to write to those
 * fields to change what is on screen. Setup also stores the link that Select opens on a tap, so it
 * has to run before the card can lead to its exercise.
 */
using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.DailyPractice;

/// <summary>The card of an exercise, with its name and icon.</summary>
public sealed class PracticeCard : Component
{
    /// <summary>
    /// PracticeCardGridRenderer derives its own height and that of its rows from this value, so a
    /// change here resizes the grid too.
    /// </summary>
    public const float Height = 84;

    /// <summary>The minimum font size of a title in a narrow column.</summary>
    private const float MinTitleSize = 12;

    private readonly Icon _image = new() { Colour = Theme.Colour("white/default") };
    private readonly RoundedImage _background = new() { Radius = 14 };
    private readonly TextLabel _titleField = Parts.Label("", "Title 2");
    private readonly TextLabel _subtitleField = Parts.Label("", "Caption 2");
    private string _link = "";

    private PracticeCard()
    {
        _titleField.Wrap = false;
        _titleField.MinSize = MinTitleSize;
    }

    /// <summary>The icons and gradients, in the order of the <c>imageIndex</c> of <see cref="Setup"/>.</summary>
    private static (string Icon, string Gradient)[] Images =>
    [
        ("chord-grid", "chords gradient"), ("strumming-hand", "skill gradient"), ("ear", "songs gradient"),
        ("jam", "skill gradient"),
    ];

    public static SceneObject Build()
    {
        // The component has to exist first, because the tree below takes its labels, its images
        // and its Select handler.
        PracticeCard card = new();
        return new("Practice card")
        {
            new LayoutElement { Preferred = new(-1, Height), Flexible = new(1, -1) }, card,
            new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("1") }, new Button(),
            new FocusRing { Radius = Cards.Radius }, new HoverShade { Radius = Cards.Radius },
            new SimpleButton { OnClick = { card.Select } },
            new SceneObject("Icon")
            {
                Anchored.Left(12, 48, 48), card._background,
                new SceneObject("Image") { Anchored.Middle(28, 28), card._image },
            },
            new SceneObject("Words")
            {
                Anchored.Inside(70, 4, 8, 4),
                new VerticalGroup { Spacing = 1, Alignment = new(0, 0.5f), ForceExpand = (true, false) },
                new SceneObject("Title") { card._titleField }, new SceneObject("Subtitle") { card._subtitleField },
            },
        };
    }

    /// <summary>Shows an exercise. An index without an icon keeps the current one.</summary>
    public void Setup(string title, string subtitle, string linkTo, int imageIndex)
    {
        _titleField.Text = title;
        _subtitleField.Text = subtitle;
        _link = linkTo;
        // For an index outside 0 to 3, such as 4, ElementAtOrDefault returns a tuple whose Icon is
        // null. The pattern rejects it, so Theme is never asked for a null name.
        if (Images.ElementAtOrDefault(imageIndex) is { Icon: not null } image)
        {
            _image.Shape = Theme.Icon(image.Icon);
            _background.Gradient = Theme.Gradient(image.Gradient);
        }
    }

    public void Select() => RouterSingleton.PushUrl(_link);
}
