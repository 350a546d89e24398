using Orvo.UI.Visual;

namespace Tirro.UI;

/// <summary>A segmented control with two to four options. The object has a <see cref="MultiToggle"/>.</summary>
internal static class Segments
{
    public const float Height = 44;

    private const float Inset = 4;
    private const float SlideTime = 0.15f;

    /// <summary>The colours of the selected option and of the others: `Plain` for views, `Strong` for filters, and
    /// `Night` for dark backgrounds.</summary>
    public readonly record struct Style(
        string Background, string Text, string Icon, string Unselected = "text-secondary", string Track = "surface-sunken",
        float TrackAlpha = 1)
    {
        public static readonly Style Plain = new("surface-white", "text-primary", "action-primary");
        public static readonly Style Strong = new("blue/700", "white/default", "white/default");
        public static readonly Style Night =
            Plain with { Unselected = "white/default", Track = "white/default", TrackAlpha = 0.15f };
    }

    public static SceneObject Build(
        IReadOnlyList<string> titles, int selected, Action<int> changed, RectNode? place = null,
        IReadOnlyList<string>? icons = null, Style? style = null)
    {
        place ??= Anchored.Middle(372, Height);
        var chosen = style ?? Style.Plain;
        var pill = Part(selected, titles.Count);
        Segment[] segments = [.. titles.Select((title, i) => new Segment(title, icons?[i], Part(i, titles.Count)))];
        Show(selected);
        return new("Segments")
        {
            place, new LayoutElement { Preferred = new(-1, place.SizeDelta.Y) },
            new RoundedImage
            {
                Radius = CornerRadius.Capsule, Colour = Theme.Colour(chosen.Track).WithAlpha(chosen.TrackAlpha),
            },
            new MultiToggle { SelectedIndex = selected, OnSelected = { Choose, changed } },
            new SceneObject("Choices")
            {
                RectNode.Fill(Inset),
                new SceneObject("Chosen")
                {
                    pill, new RoundedImage
                    {
                        Radius = CornerRadius.Capsule, Colour = Theme.Colour(chosen.Background), Shadow = Theme.Elevation("1"),
                    },
                },
            }.With(segments.Select(static segment => segment.Object)),
        };

        void Choose(int index)
        {
            var to = Part(index, titles.Count);
            pill.TweenAnchorMin(to.AnchorMin, SlideTime);
            pill.TweenAnchorMax(to.AnchorMax, SlideTime);
            Show(index);
        }

        void Show(int index)
        {
            for (var i = 0; i < segments.Length; i++)
                segments[i].Show(i == index, chosen);
        }
    }

    private static RectNode Part(int index, int count) => new()
    {
        AnchorMin = new((float)index / count, 0), AnchorMax = new((index + 1f) / count, 1),
    };
}
