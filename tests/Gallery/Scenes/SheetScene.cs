using Orvo.UI;

namespace Gallery;

/// A sheet over a page. A tap beside it or a swipe down puts it away.
public static class SheetScene
{
    public static SceneObject Build() => new("Sheet")
    {
        HomeScene.Build(), PopupLayer.Build(), new Opening(),
    };

    private static IEnumerable<SceneObject> Actions(Dismissible sheet) =>
    [
        SheetFrame.Header(Picture(), "Lantern Bay", "Mira Holt", sheet.Dismiss),
        Menus.Card("Actions",
            Menus.Action("playlist-add", "Add to a playlist", () => sheet.Dismiss("add"), leadsOn: true),
            Menus.Action("user", "More songs by Mira Holt", () => sheet.Dismiss("artist")),
            Menus.Action("share", "Share this song", () => sheet.Dismiss("share")),
            Menus.Action("trash", "Remove from Porch evenings", () => sheet.Dismiss("remove")),
            Menus.Action("eye-off", "Hide this song", () => sheet.Dismiss("hide"), leadsOn: true)),
    ];

    private static SceneObject Picture() => new SceneObject("Picture")
    {
        Place.Left(0, 60, 60), new Mask { Radius = 12 },
        new RoundedImage { Gradient = new(Looks.Colour("c-chord"), Looks.Colour("a-chord"), 45), Radius = 12 },
    }.With(Parts.Arcs(60, 60, 60, 0.38f)).With(Parts.Icon("ukulele", 15, 15, 30, "text-primary"));

    private sealed class Opening : Behaviour
    {
        protected override void StartStep() => SheetFrame.Show("Song", Actions);
    }
}
