using Orvo.Core.Extensions;

namespace Tirro.EarTraining;

internal enum EarTrainingChallengeType
{
    /// <summary>The learner taps each chord to hear it.</summary>
    Listen,

    /// <summary>The learner chooses one of the options.</summary>
    Quiz,

    /// <summary>The learner chooses an option for each hidden chord.</summary>
    Sequence,
}

/// <summary>A question, and the learner's answers so far.</summary>
/// <param name="CorrectAnswer">The options in the order in which they have to be chosen; one for a quiz.</param>
/// <param name="Prompt">The sound of the question.</param>
/// <param name="VisualPrompt">The chords of a sequence, with <see cref="Hidden"/> for those that the learner has to
/// find.</param>
/// <param name="ShowCorrectAnswer">Whether the correct answer is shown.</param>
internal sealed record EarTrainingChallenge(
    string? Id, IReadOnlyList<string> Options, IReadOnlyList<string> CorrectAnswer, IReadOnlyList<string>? Answer,
    IReadOnlyList<SamplerSequence> Prompt, string? Description, EarTrainingChallengeType Type,
    IReadOnlyList<string>? VisualPrompt, bool ShowCorrectAnswer = false)
{
    /// <summary>The placeholder of a chord that the learner has to find.</summary>
    public const string Hidden = "?";

    /// <summary>The maximum length of a name that is extended, such as "C#m". Longer ones aren't chords.</summary>
    private const int MaxPlainChord = 3;

    public bool IsCorrect => Answer is not null && Answer.SequenceEqual(CorrectAnswer);

    public bool IsComplete => Answer is not null && Answer.Count == CorrectAnswer.Count;

    /// <summary>Whether the learner's answer is final: the correct one is shown, or an option of a quiz was
    /// chosen.</summary>
    public bool IsJudged => ShowCorrectAnswer || Type == EarTrainingChallengeType.Quiz && IsComplete;

    /// <summary>Returns the full name of a chord, such as "A Minor" for "Am". Other names stay unchanged.</summary>
    public static string ExtendedChordName(string chord) =>
        chord.Length is 0 or > MaxPlainChord || chord[0] is < 'A' or > 'G' ? chord
        : chord.EndsWith('m') ? chord[..^1] + " Minor"
        : chord + " Major";

    /// <summary>Reads a challenge. In a sequence the correct answer contains all chords; those that the prompt shows
    /// needn't be answered.</summary>
    public static EarTrainingChallenge FromJson(string id, JsonNode json)
    {
        var type = json.ReadName<EarTrainingChallengeType>("Type");
        var answer = json.ReadTexts("CorrectAnswer");
        var visibleChords = json.ReadTexts("VisualPrompt");
        if (type == EarTrainingChallengeType.Sequence && visibleChords.Length > 0)
        {
            for (var i = 0; i < visibleChords.Length; i++)
            {
                if (visibleChords[i] != Hidden)
                    answer[i] = "";
            }

            answer = [.. answer.Where(static part => !string.IsNullOrWhiteSpace(part))];
        }

        return new(
            id, json.ReadTexts("Options"), answer, [], json.ReadLayers("Prompt"), json.ReadText("Description"), type,
            visibleChords);
    }

    /// <summary>Returns the visible chords, with the answers so far in place of hidden ones.</summary>
    public IReadOnlyList<string> MergeVisualAnswer(IReadOnlyList<string> answer)
    {
        if (VisualPrompt is null || VisualPrompt.Count < answer.Count)
            return answer;
        var next = 0;
        return [.. VisualPrompt.Select(shown => shown == Hidden && next < answer.Count ? answer[next++] : shown)];
    }

    public JsonNode ToJson()
    {
        // After reading, the answer no longer contains the visible chords.
        var answer = Type == EarTrainingChallengeType.Sequence && CorrectAnswer.Count < VisualPrompt?.Count
            ? MergeVisualAnswer(CorrectAnswer) : CorrectAnswer;
        var json = JsonNode.Object(
            ("Id", Id), ("Description", Description), ("Type", Type.ToString()), ("Options", Options.ToJsonArray()),
            ("CorrectAnswer", answer.ToJsonArray()), ("Prompt", CourseJson.WriteLayers(Prompt)));
        if (VisualPrompt is not null)
            json["VisualPrompt"] = VisualPrompt.ToJsonArray();
        return json;
    }

    /// <summary>Returns a key that is equal for challenges with the same sound.</summary>
    public string GeneratePromptKey() =>
        "; ".Join(Prompt, static layer => $"{layer.Sampler?.Name}:{string.Join(',', layer.Sequence)}");

    public Task<SoundClip?> GeneratePromptAudioClip() => AsyncAudioProcessor.Render(Prompt);

    public override string ToString() =>
        $"Id: {Id}, Description: {Description}, Type: {Type}, Options: {Write(Options)}, "
        + $"CorrectAnswer: {Write(CorrectAnswer)}, Answer: {Write(Answer)}";

    private static string Write(IReadOnlyList<string>? texts) => texts is null ? "null" : string.Join(", ", texts);
}
