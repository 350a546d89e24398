/*
 * Animates the page by one frame at each call, with the stage's FrameCount as the only clock, so
 * no progress is stored here.
 */
namespace Figures;

/// <summary>Animations of the home page.</summary>
internal static class HomeAnimations
{
    public static void Scroll(Stage stage, SceneObject page) =>
        page.GetBelow<ScrollView>()!.NormalisedPosition = new(0, 0.5f + 0.5f * MathF.Sin(stage.Clock.FrameCount * 0.03f));

    public static void Grow(Stage stage, SceneObject page) =>
        page.Rect.Scale = new(0.9f + 0.1f * MathF.Sin(stage.Clock.FrameCount * 0.05f));

    public static void GrowBlur(Stage stage, SceneObject page)
    {
        // Only the first call adds a blur; later ones find it again. Its radius runs between 0 and
        // 8.
        if (page.GetBelow<BackdropBlur>() is not { } blur)
            page.Add(new SceneObject("Blur") { (blur = new BackdropBlur()) });
        blur.Radius = 4 + 4 * MathF.Sin(stage.Clock.FrameCount * 0.05f);
    }

    /// <summary>Opens another page or returns every half second.</summary>
    public static void Slide(Stage stage, SceneObject page)
    {
        // Pushes at frame 60 and goes back at frame 90, so the history does not grow as long as
        // every frame calls this.
        if (stage.Clock.FrameCount % 60 == 0)
            _ = RouterSingleton.PushUrl("settings/");
        else if (stage.Clock.FrameCount % 60 == 30)
            RouterSingleton.GoBack();
    }
}
