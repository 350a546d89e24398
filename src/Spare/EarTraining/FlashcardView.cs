/*
 * Displays the values of a spaced-repetition card and turns three buttons into events that carry
 * it. The view doesn't change the card itself, so new values appear only when the model is
 * replaced by an updated one.
 */
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>A card with its statistics. The owner handles the answers.</summary>
internal sealed class FlashcardView : ViewModelComponent<SpacedFlashcard?>
{
    private readonly TextLabel _title = Parts.Label("-", "Heading 2");
    private readonly TextLabel _info = Parts.Label("", "Body 2");

    // Puts this component on a new object, together with the texts and buttons.
    public FlashcardView() => _ = new SceneObject("Card")
    {
        this, new VerticalGroup { Spacing = 8, ForceExpand = (true, false) }, new SceneObject("Title") { _title },
        new SceneObject("Info") { _info }, Buttons.Primary("Win", () => RaiseForCard(OnWin)),
        Buttons.Secondary("Fail", () => RaiseForCard(OnFail)), Buttons.Tertiary("Skip", () => RaiseForCard(OnSkip)),
    };

    /// <summary>
    /// Handlers get the card as it was before the answer; its next interval comes from
    /// SpacedFlashcard.Complete, which isn't called here.
    /// </summary>
    public SceneEvent<SpacedFlashcard> OnWin { get; } = new();

    public SceneEvent<SpacedFlashcard> OnFail { get; } = new();

    public SceneEvent<SpacedFlashcard> OnSkip { get; } = new();

    protected override void ModelDidUpdate(SpacedFlashcard? card)
    {
        base.ModelDidUpdate(card);
        if (card is not null)
            Log.Warning($"FlashcardView.ModelDidUpdate: {card}");
        _title.Text = card?.Title ?? "-";
        _info.Text = card is null ? ""
            : $"Easiness={card.Easiness}\nRepetitions={card.Repetitions}\nInterval={card.Interval}\n"
            + $"Cur presentation={card.CurrentPresentation}\nNext presentation={card.NextPresentation}\n"
            + $"Views={card.Views}\nCompleted={card.Completed}";
    }

    /// <summary>
    /// Reads Value at the click, not when the buttons are built, so the same buttons serve
    /// successive cards. Without a card, nothing is raised.
    /// </summary>
    private void RaiseForCard(SceneEvent<SpacedFlashcard> sceneEvent)
    {
        if (Value is { } card)
            sceneEvent.Raise(card);
    }
}
