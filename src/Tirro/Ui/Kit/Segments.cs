/*
 * Builds a row of equally wide segments above a pill that marks the chosen one. Build keeps the
 * pill and the segment array alive in its local function Choose, which the MultiToggle calls on a
 * selection, so no component is needed to hold them. Part places both the pill and the segments,
 * which is why the pill lands exactly on a segment. The colours are set once while building and
 * again on each choice.
 */
using Orvo.UI.Visual;

namespace Tirro.UI;

/// Two to four choices side by side, of which one holds. The object has a <see cref="MultiToggle"/>.
public static class Segments
{
    public const float Height = 44;

    private const float Inset = 4;
    private const float SlideTime = 0.15f;

    /// What the chosen one looks like: white for a way to look at things, strong for a filter.
    public readonly record struct Style(string Ground, string Text, string Icon)
    {
        public static readonly Style Plain = new("surface-white", "text-primary", "action-primary");
        public static readonly Style Strong = new("blue/700", "white/default", "white/default");
    }

    /// <summary>
    /// Keeps the label and icon beside their object, so that Colour reaches them without searching
    /// the tree.
    /// </summary>
    private readonly record struct Segment(SceneObject Object, TextLabel Label, Icon? Icon);

    public static SceneObject Build(
        IReadOnlyList<string> titles, int selected, Action<int> changed, RectNode? place = null,
        IReadOnlyList<string>? icons = null, Style? style = null)
    {
        // The height of the place also becomes the preferred height in a layout, so a caller's own
        // place needs a real SizeDelta.Y.
        place ??= Place.Middle(372, Height);
        var chosen = style ?? Style.Plain;
        var pill = Part(selected, titles.Count);
        // If icons are given, there must be at least one entry for each title, or the indexer
        // throws. Without the list, each segment gets a null icon and shows text only.
        Segment[] segments = [.. titles.Select((title, i) => Make(title, icons?[i], Part(i, titles.Count)))];
        Colour(segments, selected, chosen);
        return new("Segments")
        {
            place, new LayoutElement { Preferred = new(-1, place.SizeDelta.Y) },
            new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour("surface-sunken") },
            new MultiToggle { SelectedIndex = selected, OnSelected = { Choose, changed } },
            new SceneObject("Choices")
            {
                RectNode.Fill(Inset),
                new SceneObject("Chosen")
                {
                    pill, new RoundedImage
                    {
                        Radius = Radii.Capsule, Colour = Looks.Colour(chosen.Ground), Shadow = Looks.Elevation("1"),
                    },
                },
            }.With(segments.Select(static segment => segment.Object)),
        };

        void Choose(int index)
        {
            // Serves only as a carrier of the target anchors and never joins the tree. The count
            // is fixed, so the pill ends as wide as it began.
            var to = Part(index, titles.Count);
            pill.TweenAnchorMin(to.AnchorMin, SlideTime);
            pill.TweenAnchorMax(to.AnchorMax, SlideTime);
            Colour(segments, index, chosen);
        }
    }

    private static Segment Make(string title, string? icon, RectNode place)
    {
        var label = Parts.Label(title, "Button 2");
        var sign = icon is null ? null : new Icon { Shape = Looks.Icon(icon) };
        SceneObject content = new("Content")
        {
            RectNode.Fill(), new HorizontalGroup { Spacing = 8, Alignment = new(0.5f, 0.5f) },
        };
        if (sign is not null)
            content.Add(new SceneObject("Icon") { new LayoutElement { Preferred = new(18) }, sign });
        content.Add(new SceneObject("Text") { label });
        SceneObject segment = new(title) { place, new Touchable(), new Toggle(), new FocusRing(), content };
        return new(segment, label, sign);
    }

    private static void Colour(IReadOnlyList<Segment> segments, int selected, Style chosen)
    {
        // Goes through all segments, so that the one chosen before turns secondary again without
        // its index being remembered.
        for (var i = 0; i < segments.Count; i++)
        {
            segments[i].Label.Colour = Looks.Colour(i == selected ? chosen.Text : "text-secondary");
            segments[i].Icon?.Colour = Looks.Colour(i == selected ? chosen.Icon : "text-secondary");
        }
    }

    /// <summary>
    /// Anchors are fractions of the parent's width, so the segments fit any width: index 1 of 3
    /// spans 1/3 to 2/3. The cast prevents an integer division, which would give 0 for the left
    /// edge.
    /// </summary>
    private static RectNode Part(int index, int count) => new()
    {
        AnchorMin = new((float)index / count, 0), AnchorMax = new((index + 1f) / count, 1),
    };
}
