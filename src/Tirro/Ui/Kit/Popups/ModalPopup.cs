namespace Tirro.UI;

/// <summary>A picture, a title, a few words and up to three buttons, below one another. The first button is the one to
/// take, and Enter takes it: where something would be gone for good, it is the one that keeps it.</summary>
internal static class ModalPopup
{
    /// <summary>Waits for its turn, and answers with what was chosen.</summary>
    public static Promise<ModalResult> Show(
        SceneObject picture, string title, string body, params IReadOnlyList<string> buttons)
    {
        Promise<ModalResult> result = new();
        return PopupManager.ShowAndAwait(Build(picture, title, body, result, buttons), result);
    }

    /// <summary>The same about something on the present page: whoever leaves that page has not answered.</summary>
    public static Promise<ModalResult> ShowOnPage(
        SceneObject picture, string title, string body, params IReadOnlyList<string> buttons) =>
        PopupManager.EndWithPage(Show(picture, title, body, buttons), new(-1, null));

    /// <summary>Ends with the place of the chosen button and its title.</summary>
    public static SceneObject Build(
        SceneObject picture, string title, string body, Promise<ModalResult> result,
        params IReadOnlyList<string> buttons)
    {
        if (buttons.Count == 0)
            buttons = ["Ok"];
        var answers = PopupFrame.AnswerButtons(buttons, place => result.TryResolve(new(place, buttons[place])));
        return PopupFrame.Build("Message", picture, PopupFrame.TitleAndText(title, body), answers)
            .With(new Ending { Result = result });
    }

    /// <summary>A popup that goes without an answer has none.</summary>
    private sealed class Ending : Component
    {
        public Promise<ModalResult>? Result { get; set; }

        protected override void DestroyStep() => Result?.TryResolve(new(-1, null));
    }
}
