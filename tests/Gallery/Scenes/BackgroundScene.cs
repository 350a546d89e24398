/*
 * Moves a picture from a song's card to a full page over it and back, and blurs the screen on
 * demand. Build ties the picture to the "song" transition through the context, and the local
 * functions Open and Back run the animator with what the context prepared. Veil supplies a
 * separate blur that the second button pushes and pops again after a delay.
 */
using Orvo.UI.Visual;
using static Tirro.UI.Parts;

namespace Gallery;

/// <summary>A page whose background moves to the page above it, and a veil that blurs both.</summary>
public static class BackgroundScene
{
    public static SceneObject Build()
    {
        Sprite sprite = new(TilesScene.Landscape(0.08f, 640, 400)) { Name = "Hills" };
        SceneObject picture = new("Picture")
        {
            Anchored.Top(260, PageFrame.TitleHeight, 20), new Group(), new TileImage { Sprite = sprite, Radius = 24 },
        };
        BackgroundImageAnimator animator = new();
        BackgroundImageAnimatorContext context = new()
        {
            Animator = animator,
            TransitionConfigurations =
                [new() { Type = "song", Duration = 0.6f, Scale = 3.6f, OffsetY = -20, Blur = 0.05f }],
        };
        // The type has to match the one in the configuration above. This comes before any click,
        // because Open reads the configuration and the image from the context.
        context.Prepare(picture, "song");
        // Kept in a variable because Open passes this rect to the animator as well.
        RectNode cover = RectNode.Fill();
        // Inactive until Open, so that its opaque ground does not hide the first page.
        SceneObject covering = new("Covering", active: false)
        {
            cover, new RoundedImage { Colour = Theme.Colour("surface-page") },
        };
        covering.Add(Text(
            "The song's own page", "Heading 1", Anchored.Top(60, 120), "white/default", HorizontalAlignment.Center));
        covering.Add(Buttons.Primary("Back", Back, Anchored.Bottom(Buttons.Height, 40, 20)));
        var blur = Veil();
        return new("Background")
        {
            new Canvas { ReferenceSize = new(412, 892) }, animator, context,
            // The home scene already has these components, and a second one removes its object.
            new SceneObject("First") { new EngineFirst() }, new SceneObject("Last") { new EngineLast() },
            PageFrame.Background(), PageFrame.TitleBar("A song"), picture,
            Buttons.Primary("Open it", Open, Anchored.Bottom(Buttons.Height, 104, 20)),
            Buttons.Secondary("Blur everything for a moment", Blur, Anchored.Bottom(Buttons.Height, 40, 20)), covering,
            blur.Object,
        };

        void Open()
        {
            // The page is activated before the animator is given its rect.
            covering.Active = true;
            animator.Appear(picture, context.CurrentTypeConfigs, cover, context.Image);
        }

        void Back()
        {
            animator.Disappear(animated: true);
            // The delay equals the transition's Duration of 0.6, so the page stays until the
            // picture is back. Change the two together.
            Stage.Running.Delays.Call(0.6f, () => covering.Active = false);
        }

        void Blur()
        {
            // Each push is paired with one pop 1.5 seconds later.
            blur.PushVeil();
            Stage.Running.Delays.Call(1.5f, blur.PopVeil);
        }
    }

    private static BackgroundBlur Veil()
    {
        BackdropBlur screen = new();
        BackgroundBlur veil = new() { BlurScreen = screen, BlurRadius = 16 };
        // The new object needs no variable, because adding the veil to it makes it reachable as
        // the veil's Object, which Build puts into the scene.
        _ = new SceneObject("Veil", active: false) { veil, new SceneObject("Screen") { screen } };
        return veil;
    }
}
