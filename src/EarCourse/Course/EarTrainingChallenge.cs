using Orvo.Core.Extensions;

namespace Tirro.EarTraining;

internal enum EarTrainingChallengeType
{
    /// <summary>Every chord is tapped and heard.</summary>
    Listen,

    /// <summary>One of the options is right.</summary>
    Quiz,

    /// <summary>Each hidden place gets an option.</summary>
    Sequence,
}

/// <summary>What a card asks, and what the learner has answered so far.</summary>
internal sealed record EarTrainingChallenge(
    string? Id, IReadOnlyList<string> Options, IReadOnlyList<string> CorrectAnswer, IReadOnlyList<string>? Answer,
    IReadOnlyList<SamplerSequence> Prompt, string? Description, EarTrainingChallengeType Type,
    IReadOnlyList<string>? VisualPrompt, bool ShowCorrectAnswer = false)
{
    /// <summary>Stands where the learner answers.</summary>
    public const string Hidden = "?";

    private const int MaxPlainChord = 3;

    public bool IsCorrect => Answer is not null && Answer.SequenceEqual(CorrectAnswer);

    public bool IsComplete => Answer is not null && Answer.Count == CorrectAnswer.Count;

    /// <summary>The learner has seen what was right, and the answer stands.</summary>
    public bool IsJudged => ShowCorrectAnswer || Type == EarTrainingChallengeType.Quiz && IsComplete;

    /// <summary>As "A Minor" for "Am". What is no plain chord stays.</summary>
    public static string ExtendedChordName(string chord) =>
        chord.Length is 0 or > MaxPlainChord || chord[0] is < 'A' or > 'G' ? chord
        : chord.EndsWith('m') ? chord[..^1] + " Minor"
        : chord + " Major";

    /// <summary>In a sequence the correct answer is the whole row; what the prompt shows of it need not be
    /// answered.</summary>
    public static EarTrainingChallenge FromJson(string id, JsonNode json)
    {
        var type = json.ReadName<EarTrainingChallengeType>("Type");
        var (answer, shown) = (json.ReadTexts("CorrectAnswer"), json.ReadTexts("VisualPrompt"));
        if (type == EarTrainingChallengeType.Sequence && shown.Length > 0)
        {
            for (var i = 0; i < shown.Length; i++)
            {
                if (shown[i] != Hidden)
                    answer[i] = "";
            }

            answer = [.. answer.Where(static part => !string.IsNullOrWhiteSpace(part))];
        }

        return new(
            id, json.ReadTexts("Options"), answer, [], json.ReadLayers("Prompt"), json.ReadText("Description"), type,
            shown);
    }

    /// <summary>The row that is shown, with the answers in its hidden places as far as there are any.</summary>
    public IReadOnlyList<string> MergeVisualAnswer(IReadOnlyList<string> answer)
    {
        if (VisualPrompt is null || VisualPrompt.Count < answer.Count)
            return answer;
        var next = 0;
        return [.. VisualPrompt.Select(shown => shown == Hidden && next < answer.Count ? answer[next++] : shown)];
    }

    public JsonNode ToJson()
    {
        // What was read no longer has the places that are shown.
        var answer = Type == EarTrainingChallengeType.Sequence && CorrectAnswer.Count < VisualPrompt?.Count
            ? MergeVisualAnswer(CorrectAnswer) : CorrectAnswer;
        var json = JsonNode.Object(
            ("Id", Id), ("Description", Description), ("Type", Type.ToString()), ("Options", Options.ToJsonArray()),
            ("CorrectAnswer", answer.ToJsonArray()), ("Prompt", CourseJson.WriteLayers(Prompt)));
        if (VisualPrompt is not null)
            json["VisualPrompt"] = VisualPrompt.ToJsonArray();
        return json;
    }

    /// <summary>Equal keys sound alike.</summary>
    public string GeneratePromptKey() =>
        "; ".Join(Prompt, static layer => $"{layer.Sampler?.Name}:{string.Join(',', layer.Sequence)}");

    public Task<SoundClip?> GeneratePromptAudioClip() => AsyncAudioProcessor.Render(Prompt);

    public override string ToString() =>
        $"Id: {Id}, Description: {Description}, Type: {Type}, Options: {Write(Options)}, "
        + $"CorrectAnswer: {Write(CorrectAnswer)}, Answer: {Write(Answer)}";

    private static string Write(IReadOnlyList<string>? texts) => texts is null ? "null" : string.Join(", ", texts);
}
