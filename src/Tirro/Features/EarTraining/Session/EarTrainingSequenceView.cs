/*
 * Lets the learner fill the gaps of a chord sequence in order and colours the result on request.
 * Choose appends the tapped option to the answer, and ShowAnswer lays that answer over the shown
 * chords. Once it is complete, OnAnswered is raised; the colours wait until the challenge comes
 * back with ShowCorrectAnswer set.
 */
namespace Tirro.EarTraining;

/// <summary>A question in which the learner finds the hidden chords of a sequence, one after another.</summary>
internal sealed class EarTrainingSequenceView(PromptPlayer player, AnswerArea answers)
    : EarTrainingChallengeView("Sequence", player, answers)
{
    protected override SceneObject BuildOption(EarTrainingChallenge challenge, string option)
    {
        var row = BuildRow(option, EarTrainingChallenge.ExtendedChordName(option), BuildBackground());
        row.GetOrAdd<Button>().Clicked.AddListener(() => Choose(option));
        return row;
    }

    protected override void ShowAnswer(EarTrainingChallenge challenge)
    {
        var answers = challenge.MergeVisualAnswer(challenge.Answer ?? []);
        var correct = challenge.MergeVisualAnswer(challenge.CorrectAnswer);
        // The correct sequence sets the number of places. A place that the answer doesn't reach
        // yields null and is drawn closed.
        ShowChords([.. correct.Select((chord, i) => CreateModel(challenge, chord, answers.ElementAtOrDefault(i), i))]);
        if (challenge.IsComplete)
            OnAnswered.Raise(challenge.IsCorrect);
    }

    private static EarTrainingChordButtonModel CreateModel(
        EarTrainingChallenge challenge, string correct, string? answer, int index)
    {
        if (answer is null or EarTrainingChallenge.Hidden)
            return new("", EarTrainingChordButtonState.Closed);
        // Given chords stay neutral even in the solution. For C, hidden, G with F chosen instead
        // of Am, F turns Incorrect, while C and G keep their plain look.
        if (!challenge.ShowCorrectAnswer || IsGiven(challenge.VisualPrompt?.ElementAtOrDefault(index)))
            return new(answer);
        return new(
            answer, answer == correct ? EarTrainingChordButtonState.Correct : EarTrainingChordButtonState.Incorrect);
    }

    private static bool IsGiven(string? shown) => shown is not (null or EarTrainingChallenge.Hidden);

    /// <summary>Adds an option to the answer. It is also played, if the question's instruments have a sound with its
    /// name.</summary>
    private void Choose(string option)
    {
        // Further taps are ignored once the gaps are filled.
        if (Value is not { IsComplete: false } challenge)
            return;
        SetValue(challenge with { Answer = [.. challenge.Answer ?? [], option] });
        if (challenge.Prompt.All(layer => layer.Sampler?.HasSlice(option) == true))
        {
            Player.Play(option, () => AsyncAudioProcessor.Render(
                challenge.Prompt.Select(layer => layer with { Sequence = [option] })));
        }
    }
}
