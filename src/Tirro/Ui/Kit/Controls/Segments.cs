/*
 * Builds a row of equally wide options with a pill behind the chosen one. The pill and the
 * segments get their places from GetSegmentRect, so they line up at any width. When the
 * MultiToggle selects an option, Choose slides the pill there and recolours the segments; the
 * caller's handler is registered after it.
 */
using Orvo.UI.Visual;

namespace Tirro.UI;

/// <summary>A segmented control with two to four options. The object has a <see cref="MultiToggle"/>.</summary>
internal static class Segments
{
    public const float Height = 44;

    private const float Inset = 4;
    private const float SlideSeconds = 0.15f;

    /// <summary>The colours of a segmented control: <see cref="Plain"/> for views, <see cref="Strong"/> for filters,
    /// and <see cref="Night"/> for dark backgrounds.</summary>
    public readonly record struct Style(
        string Background, string Text, string Icon, string Unselected = "text-secondary",
        string Track = "surface-sunken", float TrackAlpha = 1)
    {
        public static readonly Style Plain = new("surface-white", "text-primary", "action-primary");
        public static readonly Style Strong = new("blue/700", "white/default", "white/default");
        /// <summary>
        /// Must stay below Plain, since static fields are initialised in the order of the text.
        /// Above it, this would copy a Plain whose strings are still null.
        /// </summary>
        public static readonly Style Night =
            Plain with { Unselected = "white/default", Track = "white/default", TrackAlpha = 0.15f };
    }

    public static SceneObject Build(
        IReadOnlyList<string> titles, int selected, Action<int> changed, RectNode? rect = null,
        IReadOnlyList<string>? icons = null, Style? style = null)
    {
        rect ??= Anchored.Middle(372, Height);
        var colours = style ?? Style.Plain;
        var pill = GetSegmentRect(selected, titles.Count);
        // If there are icons, the list needs an entry for each title, or the index is out of
        // range.
        Segment[] segments =
            [.. titles.Select((title, i) => new Segment(title, icons?[i], GetSegmentRect(i, titles.Count)))];
        // Only the colours are missing at the start, because the pill was already created at the
        // selected segment.
        Show(selected);
        return new("Segments")
        {
            rect, new LayoutElement { Preferred = new(-1, rect.SizeDelta.Y) },
            new RoundedImage
            {
                Radius = CornerRadius.Capsule, Colour = Theme.Colour(colours.Track).WithAlpha(colours.TrackAlpha),
            },
            new MultiToggle { SelectedIndex = selected, OnSelected = { Choose, changed } },
            new SceneObject("Choices")
            {
                RectNode.Fill(Inset),
                new SceneObject("Chosen")
                {
                    pill, new RoundedImage
                    {
                        Radius = CornerRadius.Capsule,
                        Colour = Theme.Colour(colours.Background), Shadow = Theme.Elevation("1"),
                    },
                },
            }.With(segments.Select(static segment => segment.Object)),
        };

        void Choose(int index)
        {
            var to = GetSegmentRect(index, titles.Count);
            // Both anchors move for the same time, so that the pill keeps its width on the way.
            pill.TweenAnchorMin(to.AnchorMin, SlideSeconds);
            pill.TweenAnchorMax(to.AnchorMax, SlideSeconds);
            Show(index);
        }

        void Show(int index)
        {
            // Goes through all segments, since the previous choice isn't stored and has to lose
            // its colours too.
            for (var i = 0; i < segments.Length; i++)
                segments[i].Show(i == index, colours);
        }
    }

    /// <summary>
    /// The anchors are fractions of the width: index 1 of 4 reaches from 0.25 to 0.5. Without the
    /// cast, the integer division would put the left edge of each segment at 0.
    /// </summary>
    private static RectNode GetSegmentRect(int index, int count) => new()
    {
        AnchorMin = new((float)index / count, 0), AnchorMax = new((index + 1f) / count, 1),
    };
}
