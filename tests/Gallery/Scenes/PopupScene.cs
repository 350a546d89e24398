/*
 * Puts a reward popup over the kit page. Opening enqueues it in its start step, once the tree with
 * the popup layer has been built.
 */
namespace Gallery;

/// <summary>A reward popup above a page, which is blocked. The picture extends above the popup's edge.</summary>
public static class PopupScene
{
    public static SceneObject Build() => new("Popup") { KitScene.Build(), PopupLayer.Build(), new Opening() };

    /// <summary>
    /// Each answer button resolves the shared promise with its place in the list and no title.
    /// </summary>
    private static SceneObject Popup(Promise<ModalResult> result) => PopupFrame.Build(
        "Streak", PopupFrame.Medal("flame"),
        PopupFrame.TitleAndText(
            "Five weeks in a row!",
            "You have picked up your ukulele every week since September. That is how songs get easy."),
        Weeks(),
        PopupFrame.AnswerButtons(["Keep it going", "See my calendar"], place => result.TryResolve(new(place, null))));

    /// <summary>
    /// Shows five columns of equal share, for the weeks 39 to 43.
    /// </summary>
    private static SceneObject Weeks() => new SceneObject("Weeks")
    {
        new LayoutElement { Preferred = new(-1, 74) },
        new RoundedImage { Radius = 18, Colour = Theme.Colour("coral/50") },
        new HorizontalGroup { ForceExpand = (true, true), Padding = new(2, 0) },
    }.With(Enumerable.Range(39, 5).Select(static week => new SceneObject($"{week}")
    {
        Tirro.UI.Parts.Icon(
            "flame", new() { Anchor = new(0.5f, 1), Position = new(0, -27), SizeDelta = new(28) }, "action-primary"),
        Tirro.UI.Parts.Text($"{week}", "Caption 2", Anchored.Bottom(16, 12), null, HorizontalAlignment.Center),
    }));

    private sealed class Opening : Behaviour
    {
        protected override void StartStep()
        {
            Promise<ModalResult> result = new();
            // The popup and the queue use the same promise, so an answer also tells the queue that
            // the popup is done. Without a manager the popup isn't even built.
            PopupManager.Instance?.Enqueue(Popup(result), result.Then(static _ => { }));
        }
    }
}
