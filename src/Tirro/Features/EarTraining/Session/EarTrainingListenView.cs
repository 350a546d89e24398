namespace Tirro.EarTraining;

/// <summary>A question in which the learner taps each chord once to hear it.</summary>
internal sealed class EarTrainingListenView(PromptPlayer player, AnswerArea answers)
    : EarTrainingChallengeView("Listen", player, answers)
{
    /// <summary>The recorded chords by name. Looked up each time, because they may be registered after the page was
    /// built.</summary>
    private static ISliceSampler? ChordSampler => SliceSampler.Get("ukulele");

    public override bool HasPrompt => false;

    protected override SceneObject BuildOption(EarTrainingChallenge challenge, string option)
    {
        var row = BuildRow(option, EarTrainingChallenge.ExtendedChordName(option), BuildBackground());
        row.GetOrAdd<Button>().Clicked.AddListener(() => PlayChord(option));
        return row;
    }

    protected override void ShowAnswer(EarTrainingChallenge challenge)
    {
        Log.Message($"EarTrainingListenView: ModelDidUpdate: {challenge}");
        foreach (var (option, row) in challenge.Options.Zip(OptionButtons))
        {
            row.GetOrAdd<RoundedImage>().Colour =
                Theme.Colour(challenge.Answer?.Contains(option) == true ? "surface-success" : "surface-white");
        }
    }

    private void PlayChord(string chord)
    {
        Swap(challenge => challenge is null ? null
            : challenge with { Answer = [.. (challenge.Answer ?? []).Union([chord])] });
        if (ChordSampler is { } sampler && sampler.HasSlice(chord))
            Player.Play(chord, () => AsyncAudioProcessor.Render([new(sampler, [chord])]));
    }
}
