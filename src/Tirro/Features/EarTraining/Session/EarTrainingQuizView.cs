/*
 * Asks a question with a single right option and judges it at the first tap. The tap swaps in a
 * copy of the challenge that holds the chosen option; ShowAnswer then sets the state of each row,
 * locks it, raises OnAnswered and fills the gaps in the shown chords. BuildOption comes first,
 * since ShowAnswer reads from a row's button whether it is the right one.
 */
using Tirro.UI;
using static Tirro.EarTraining.ChoiceButton.StateEnum;

namespace Tirro.EarTraining;

/// <summary>A question with one right option. The learner sees and hears at once whether they chose it.</summary>
internal sealed class EarTrainingQuizView(PromptPlayer player, AnswerArea answers)
    : EarTrainingChallengeView("Quiz", player, answers)
{
    protected override SceneObject BuildOption(EarTrainingChallenge challenge, string option)
    {
        var row = BuildRow(option, Pronounce(option), BuildBackground());
        var rightMark = BuildMark("check", "icon-success");
        var wrongMark = BuildMark("close", "text-error");
        var rightColour = Theme.Colour("surface-success");
        var wrongColour = Theme.Colour("surface-error");
        // The first entry of CorrectAnswer decides what is right, so the list must not be empty.
        // The marks start inactive and appear through these styles.
        row.Add(new ChoiceButton
        {
            IsQuiz = true, IsRadio = true, IsCorrect = option == challenge.CorrectAnswer[0],
            OnClickEvent = { () => Swap(asked => asked is null ? null : asked with { Answer = [option] }) },
            ElementStyles =
            [
                new(Correct, row, true, rightColour), new(Correct, rightMark, true),
                new(CorrectUnselected, row, true, rightColour), new(CorrectUnselected, rightMark, true),
                new(Incorrect, row, true, wrongColour), new(Incorrect, wrongMark, true),
            ],
        });
        return row.With(rightMark, wrongMark);
    }

    protected override void ShowAnswer(EarTrainingChallenge challenge)
    {
        var answer = challenge.Answer?.FirstOrDefault();
        foreach (var (option, row) in challenge.Options.Zip(OptionButtons.ToArray()))
        {
            var button = row.GetOrAdd<ChoiceButton>();
            // With options C, F and G, G being right and C chosen, C becomes Incorrect, F
            // IncorrectUnselected and G CorrectUnselected, so the learner also sees the right one.
            button.State = (answer is null, option == answer, button.IsCorrect) switch
            {
                (true, _, _) => Unselected,
                (_, true, var isCorrect) => isCorrect ? Correct : Incorrect,
                (_, false, var isCorrect) => isCorrect ? CorrectUnselected : IncorrectUnselected,
            };
            button.IsInteractive = answer is null;
            // Matches the chosen row alone, and no row while there is no answer.
            if (option == answer)
                OnAnswered.Raise(button.IsCorrect);
        }

        // Counts the gaps, not the positions: in C, hidden, G, hidden the gaps get 0 and 1, which
        // index both Answer and CorrectAnswer.
        var hidden = 0;
        ShowChords([.. (challenge.VisualPrompt ?? []).Select(shown =>
            shown == EarTrainingChallenge.Hidden ? Reveal(hidden++) : new EarTrainingChordButtonModel(shown))]);

        EarTrainingChordButtonModel Reveal(int index)
        {
            // A gap without an answer of its own stays closed.
            if (challenge.Answer?.ElementAtOrDefault(index) is not { } answer)
                return new(EarTrainingChallenge.Hidden, EarTrainingChordButtonState.Closed);
            var isCorrect = answer == challenge.CorrectAnswer[index];
            return new(answer, isCorrect ? EarTrainingChordButtonState.Correct : EarTrainingChordButtonState.Incorrect);
        }
    }

    /// <summary>
    /// A chord name is replaced by its spoken form; other text is read as it stands.
    /// </summary>
    private static string Pronounce(string option) =>
        ChordWords.ChordIn(option) == option ? ChordNames.GetSpokenName(option) : option;

    /// <summary>
    /// Covers the whole row, so its frame must let presses through to the button beneath.
    /// </summary>
    private static SceneObject BuildMark(string icon, string colour) => new(icon, active: false)
    {
        RectNode.Fill(),
        new RoundedImage
        {
            Colour = Colour.Clear, Radius = Cards.Radius, Border = 2, BorderColour = Theme.Colour(colour),
            IsHitTestVisible = false,
        },
        new SceneObject("Icon")
        {
            Anchored.Right(16, 28, 28),
            new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour(colour) },
            Parts.Icon(icon, Anchored.Middle(18, 18), "white/default"),
        },
    };
}
