using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Every chord is tapped and heard once.</summary>
internal sealed class EarTrainingListenView(PromptPlayer player, AnswerArea answers)
    : EarTrainingChallengeView("Listen", player, answers)
{
    /// <summary>Has the chords by their names. It may be registered after the page was built.</summary>
    private static ISliceSampler? Chords => SliceSampler.Get("ukulele");

    public override bool HasPrompt => false;

    protected override SceneObject Option(EarTrainingChallenge challenge, string option)
    {
        var row = Row(option, EarTrainingChallenge.ExtendedChordName(option), Background());
        row.Require<Button>().Clicked.AddListener(() => PlayChord(option));
        return row;
    }

    protected override void Update(EarTrainingChallenge challenge)
    {
        Log.Message($"EarTrainingListenView: ModelDidUpdate: {challenge}");
        foreach (var (option, row) in challenge.Options.Zip(OptionButtons))
        {
            row.Require<RoundedImage>().Colour =
                Theme.Colour(challenge.Answer?.Contains(option) == true ? "surface-success" : "surface-white");
        }
    }

    private void PlayChord(string chord)
    {
        Swap(challenge => challenge is null ? null
            : challenge with { Answer = [.. (challenge.Answer ?? []).Union([chord])] });
        if (Chords is { } sampler && sampler.HasSlice(chord))
            Player.Play(chord, () => AsyncAudioProcessor.Render([new(sampler, [chord])]));
    }
}
