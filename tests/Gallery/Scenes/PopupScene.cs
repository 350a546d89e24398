using static Gallery.Parts;

namespace Gallery;

/// A popup above a page: the page behind takes no hits, and the picture rises above the edge.
public static class PopupScene
{
    public static SceneObject Build() => HomeScene.Build().With(Popup());

    private static SceneObject Popup() => new SceneObject("Veil")
    {
        RectNode.Fill(), new RoundedImage { Colour = Looks.Colour("surface-veil") }, new Closing(),
        new SceneObject("Popup")
        {
            new RectNode { SizeDelta = new(360, 434), Position = new(0, 13) },
            new RoundedImage { Radius = 28, Shadow = Looks.Elevation("3") },
            new SceneObject("Picture")
            {
                At(108, -64, 144, 144), new RoundedImage { Radius = Radii.Capsule },
                new SceneObject("Flame")
                {
                    At(8, 8, 128, 128), new RoundedImage { Radius = Radii.Capsule, Gradient = Looks.Gradient("streak gradient") },
                    Icon("flame", 30, 30, 68, "text-primary"),
                },
            },
            Text("Five weeks in a row!", "Heading 1", 0, 84, null, 360, HorizontalAlignment.Center),
            Text("You have picked up your ukulele every week since September. That is how songs get easy.", "Body 1", 30, 128, null, 300, HorizontalAlignment.Center),
            new SceneObject("Button")
            {
                At(24, 312, 312, 52), new Button(),
                new RoundedImage { Radius = Radii.Capsule, Gradient = Looks.Gradient("action gradient"), Shadow = Looks.Elevation("2") },
                Text("Keep it going", "Button 1", 0, 15, "text-on-action", 312, HorizontalAlignment.Center),
            },
            Text("See my calendar", "Title 2", 0, 380, "text-link", 360, HorizontalAlignment.Center),
        },
    };

    /// A tap beside the popup closes it.
    private sealed class Closing : Behaviour, IPointerClick
    {
        public void PointerClick(PointerEvent pointer)
        {
            if (Object.Children[0].Rect.Contains(pointer.Position))
                return;
            Object.Children[0].Rect.TweenScale(0.8f, 0.15f).Completed(Object.Destroy);
        }

        protected override void StartStep() => Object.Children[0].Rect.TweenScale(0.8f, 0.3f).From().Ease(Ease.OutBack);
    }
}
