/*
 * Opens a song's menu as a sheet over the kit page. Opening does this in its start step, after the
 * popup layer has been added to the tree.
 */
namespace Gallery;

/// <summary>A sheet above a page. A tap beside it or a swipe down closes it.</summary>
public static class SheetScene
{
    public static SceneObject Build() => new("Sheet")
    {
        KitScene.Build(), PopupLayer.Build(), new Opening(),
    };

    /// <summary>
    /// Show receives this method itself and calls it with the sheet, so the entries can close the
    /// sheet they are in. Each entry dismisses it with its own word, which tells the choices apart.
    /// </summary>
    private static IEnumerable<SceneObject> Actions(Dismissible sheet) =>
    [
        SheetFrame.Header(
            Pictures.Song(Anchored.Left(0, 60, 60), "ukulele", "C", "Am"), "Lantern Bay", "Mira Holt", sheet.Dismiss),
        Menus.Card("Actions",
            Menus.Action("playlist-add", "Add to a playlist", () => sheet.Dismiss("add"), hasSubmenu: true),
            Menus.Action("user", "More songs by Mira Holt", () => sheet.Dismiss("artist")),
            Menus.Action("share", "Share this song", () => sheet.Dismiss("share")),
            Menus.Action("trash", "Remove from Porch evenings", () => sheet.Dismiss("remove")),
            Menus.Action("eye-off", "Hide this song", () => sheet.Dismiss("hide"), hasSubmenu: true)),
    ];

    private sealed class Opening : Behaviour
    {
        protected override void StartStep() => SheetFrame.Show("Song", Actions);
    }
}
