namespace Tirro.UI;

/// <summary>A popup with a picture, a title, a text and up to three buttons. Enter presses the first one, so that must
/// be the harmless answer.</summary>
internal static class ModalPopup
{
    /// <summary>Shows a popup after those that already wait, and resolves with the chosen button.</summary>
    public static Promise<ModalResult> Show(
        SceneObject picture, string title, string body, params IReadOnlyList<string> buttons)
    {
        Promise<ModalResult> result = new();
        return PopupManager.ShowAndAwait(Build(picture, title, body, result, buttons), result);
    }

    /// <summary>Shows a popup that belongs to the current page. If the learner leaves the page, it resolves without an
    /// answer.</summary>
    public static Promise<ModalResult> ShowOnPage(
        SceneObject picture, string title, string body, params IReadOnlyList<string> buttons) =>
        PopupManager.ResolveOnPageLeft(Show(picture, title, body, buttons), new(-1, null));

    /// <summary>Builds a popup that resolves <paramref name="result"/> with the index and the title of the chosen
    /// button.</summary>
    public static SceneObject Build(
        SceneObject picture, string title, string body, Promise<ModalResult> result,
        params IReadOnlyList<string> buttons)
    {
        if (buttons.Count == 0)
            buttons = ["Ok"];
        var answers = PopupFrame.AnswerButtons(buttons, index => result.TryResolve(new(index, buttons[index])));
        return PopupFrame.Build("Message", picture, PopupFrame.TitleAndText(title, body), answers)
            .With(new ResolveWhenDestroyed { Result = result });
    }

    /// <summary>Resolves without an answer if the popup is destroyed.</summary>
    private sealed class ResolveWhenDestroyed : Component
    {
        public Promise<ModalResult>? Result { get; set; }

        protected override void DestroyStep() => Result?.TryResolve(new(-1, null));
    }
}
