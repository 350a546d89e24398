/*
 * Puts three cards into a masked frame and lets a segment control choose between them. A click
 * goes to the carousel, which reports the selected index, and that index picks the title for a
 * short toast. Titles, cards and segments share one order, so an index means the same page in all
 * of them.
 */
using Spare;
using static Tirro.UI.Parts;

namespace Gallery;

/// <summary>Three pages that push one another away, and an indicator of the current one.</summary>
public static class CarouselScene
{
    private static readonly string[] Titles = ["Tune", "Strum", "Sing"];
    /// <summary>
    /// Paired with Titles by position. Zip stops at the shorter list, so a title without a gradient
    /// would get no card.
    /// </summary>
    private static readonly string[] Grounds = ["songs gradient", "chords gradient", "skill gradient"];

    public static SceneObject Build()
    {
        ViewStatusController status = new() { ControlActiveStatus = true };
        // One array serves both as the carousel's pages and as the frame's children, so the
        // carousel moves the objects that are in the scene.
        SceneObject[] cards = [.. Titles.Zip(Grounds, Card)];
        var (banner, toast) = Banner();
        CarouselController carousel = new()
        {
            Pages = cards, SelectedPageIndex = 0, SubviewStatusDelegate = status,
            Transition = CarouselController.AnimationDirection.LeftToRight,
            OnDidSelectPageIndex = { index => toast.Appear($"{Titles[index]}, and then?") },
        };
        // The segments start at index 0, the same as SelectedPageIndex. The two must agree, or the
        // wrong segment is marked at first.
        return new("Carousel")
        {
            new Canvas { ReferenceSize = new(412, 892) }, PageFrame.Background(), PageFrame.TitleBar("Carousel"),
            new SceneObject("Frame")
            {
                Anchored.Inside(20, 80, 20, 240), new Mask(), carousel, status,
            }.With(cards),
            Segments.Build(Titles, 0, carousel.SelectPageAnimated, Anchored.Bottom(Segments.Height, 160, 20)), banner,
        };
    }

    /// <summary>
    /// Cards start inactive, and nothing here activates them directly. That is left to the carousel
    /// and its status controller.
    /// </summary>
    private static SceneObject Card(string title, string gradient) => new(title, active: false)
    {
        RectNode.Fill(), new RoundedImage { Gradient = Theme.Gradient(gradient), Radius = 24 },
        Text(title, "Heading 1", RectNode.Fill(), "white/default", HorizontalAlignment.Center,
            VerticalAlignment.Middle),
    };

    /// <summary>
    /// Returns the object to place in the scene and the presenter that shows a message on it.
    /// </summary>
    private static (SceneObject, ToastPresenter) Banner()
    {
        // The same label is a child of the banner and the toast's Message, so a new message
        // appears in the banner.
        var text = Label("", "Title 3", "white/default", vertical: VerticalAlignment.Middle);
        SceneObject banner = new("Banner", active: false)
        {
            Anchored.Bottom(56, 40, 20), new Group(),
            new RoundedImage { Colour = Theme.Colour("surface-dark"), Radius = 18 },
            new SceneObject("Text") { Anchored.Inside(20, 0, 20, 0), text },
        };
        AssetAnimationProperty fade = new(PropertyType.Opacity) { AppearDuration = 0.25f, DisappearDuration = 0.25f };
        SimpleAnimator animator = new() { AssetAnimationContainers = [banner] };
        ToastPresenter toast = new() { Message = text, ToastDuration = 2, TransitionAnimator = animator };
        // These three components are added afterwards because they refer to the banner itself,
        // which must exist first. The fade takes 0.25 seconds each way.
        banner.Add(new AssetAnimationConfiguration { Asset = banner, Props = [fade] });
        banner.Add(animator);
        banner.Add(toast);
        return (banner, toast);
    }
}
