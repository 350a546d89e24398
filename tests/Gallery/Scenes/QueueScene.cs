/*
 * Tries out the popup queue and a toast from three buttons. Each popup comes with a promise for
 * its answer, and the queue gets a follow-up of that promise to learn when the popup is done. Ask
 * enqueues three finished popups at once; AskLate enqueues a promise of one.
 */
using static Gallery.Parts;

namespace Gallery;

/// <summary>Popups in a queue.</summary>
public static class QueueScene
{
    public static SceneObject Build()
    {
        // The label is made first because the first button's callback captures it.
        var told = new TextLabel
        {
            Text = "No answer yet.", Style = Theme.Text("Body 1"), Colour = Theme.Colour("text-primary"),
        };
        return new SceneObject("Queue")
        {
            new Canvas(), new RoundedImage { Colour = Theme.Colour("surface-page") },
            Text("Popups", "Heading 2", 20, 24),
            new SceneObject("Told") { At(20, 170, 372, 60), told },
            Button("Ask three times", 96, () => Ask(told)),
            Button(
                "Tell briefly", 240,
                static () => ToastManager.Show("Added to Porch evenings", position: ToastPosition.Bottom)),
            Button("Ask after three seconds", 304, static () => AskLate()),
            PopupLayer.Build(), ToastLayer.Build(),
        };
    }

    /// <summary>Enqueues a popup that is created later, when it is already its turn.</summary>
    private static void AskLate()
    {
        // The empty promise takes its place in the queue at once, and the popup is built and
        // resolved three seconds later.
        Promise<SceneObject> popup = new();
        Promise<ModalResult> answer = new();
        PopupManager.Instance?.Enqueue(popup, answer.Then(static _ => { }));
        Stage.Running.Delays.Call(
            3, () => popup.Resolve(
                ModalPopup.Build(PopupFrame.Medal("info"), "There you are!", "That took a while.", answer)));
    }

    private static void Ask(TextLabel told)
    {
        told.Text = "";
        foreach (var (title, body) in new[]
                 {
                     ("Delete this playlist?", "The songs in it stay where they are."),
                     ("Well done!", "You have played for ten minutes."),
                     ("A new song", "It has only two chords, and you know both."),
                 })
        {
            // Each popup needs a promise of its own, as one shared by the three would be answered
            // by the first.
            Promise<ModalResult> answer = new();
            PopupManager.Instance?.Enqueue(
                ModalPopup.Build(PopupFrame.Medal("info"), title, body, answer, "Yes", "Not now"),
                answer.Then(_ => { }));
            // Answers are added one after another, with "nothing" for a result without a button
            // title, as in "Yes nothing Not now ".
            answer.Then(chosen => told.Text += $"{chosen.buttonTitle ?? "nothing"} ");
        }
    }
}
