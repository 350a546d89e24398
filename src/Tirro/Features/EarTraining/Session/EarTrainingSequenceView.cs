using Tirro.UI;

namespace Tirro.EarTraining;

/// The learner fills the hidden places of a row, one after the other.
internal sealed class EarTrainingSequenceView(PromptPlayer player) : EarTrainingChallengeView("Sequence", player)
{
    /// The row with the answers in its hidden places, as far as there are any.
    public static IReadOnlyList<string> MergeVisualAnswer(IReadOnlyList<string>? prompt, IReadOnlyList<string> answer)
    {
        if (prompt is null || prompt.Count < answer.Count)
            return answer;
        var next = 0;
        return [.. prompt.Select(shown =>
            shown == EarTrainingChallenge.Hidden && next < answer.Count ? answer[next++] : shown)];
    }

    protected override SceneObject Option(EarTrainingChallenge challenge, string option)
    {
        var row = Row(option, EarTrainingChallenge.ExtendedChordName(option), Ground());
        row.Require<Button>().Clicked.AddListener(() => Choose(option));
        return row;
    }

    protected override void Update(EarTrainingChallenge challenge)
    {
        var answers = MergeVisualAnswer(challenge.VisualPrompt, challenge.Answer ?? []);
        var right = MergeVisualAnswer(challenge.VisualPrompt, challenge.CorrectAnswer);
        ShowChords([.. right.Select((chord, i) => Place(challenge, chord, answers.ElementAtOrDefault(i), i))]);
        if (challenge.IsComplete)
            OnAnswered.Raise(challenge.IsCorrect);
    }

    private static EarTrainingChordButtonModel Place(
        EarTrainingChallenge challenge, string right, string? answer, int i) =>
        answer is null or EarTrainingChallenge.Hidden ? new("", EarTrainingChordButtonState.Closed)
        : !challenge.ShowCorrectAnswer || IsGiven(challenge.VisualPrompt?.ElementAtOrDefault(i)) ? new(answer)
        : new(answer, answer == right ? EarTrainingChordButtonState.Correct : EarTrainingChordButtonState.Incorrect);

    private static bool IsGiven(string? shown) => shown is not (null or EarTrainingChallenge.Hidden);

    /// The chord is heard if the instruments of the question have it by its name.
    private void Choose(string option)
    {
        if (Value is not { IsComplete: false } challenge)
            return;
        SetValue(challenge with { Answer = [.. challenge.Answer ?? [], option] });
        if (challenge.Prompt.All(layer => layer.Sampler?.HasSlice(option) == true))
            Player.Play(option, () => AsyncAudioProcessor.Render(
                challenge.Prompt.Select(layer => layer with { Sequence = [option] })));
    }
}
