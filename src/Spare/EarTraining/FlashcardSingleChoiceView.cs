/*
 * Shows a single-choice card through a FlashcardFrame, with the chosen answer kept in the model
 * and not in the view. Clicks swap in a changed copy of the card, and ModelDidUpdate sets the
 * buttons and the frame from the current one.
 */
using Tirro.UI;
using static Tirro.EarTraining.ChoiceButton.StateEnum;

namespace Tirro.EarTraining;

/// <summary>A card with one right option. The learner can try again.</summary>
internal sealed class FlashcardSingleChoiceView : ViewModelComponent<FlashcardSingleChoice?>
{
    private readonly SceneObject _answers =
        new("Answers") { new VerticalGroup { Spacing = 8, ForceExpand = (true, false) } };

    private readonly FlashcardFrame _frame;

    public FlashcardSingleChoiceView(ISynthAudioPlayer player)
    {
        _frame = new(player, "What do you hear?", ContinueFromIntro, [], _answers);
        _frame.Object.Add(this);
    }

    public void ContinueFromIntro() => Swap(static card => card is null ? null : card with { IsIntro = false });

    protected override void ModelDidUpdate(FlashcardSingleChoice? card)
    {
        base.ModelDidUpdate(card);
        if (card is null)
            return;
        if (_answers.Children.Count < card.Options.Count)
            _answers.With(card.Options.Select(BuildAnswer));
        // Options and buttons are paired by position. With the options A, B and C and the answer
        // B, only the second button is Selected; CorrectAnswer plays no part here.
        foreach (var (option, button) in card.Options.Zip(_answers.Children))
            button.GetOrAdd<ChoiceButton>().State = option == card.Answer ? Selected : Unselected;
        _frame.Show(card.Flashcard.Title, card.IsIntro, card.SamplerSequences);
    }

    private SceneObject BuildAnswer(string option)
    {
        // The button's own action is empty because the ChoiceButton added below handles the click.
        var answer = Buttons.Secondary(option, static () => { });
        answer.Add(new ChoiceButton
        {
            OnClickEvent = { () => Swap(card => card is null ? null : card with { Answer = option }) },
            ElementStyles = [new(Selected, answer, true, Theme.Colour("blue/100"))],
        });
        return answer;
    }
}
