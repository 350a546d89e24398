using Orvo.Remoting;

namespace Tirro.Learning;

/// When the daily practice begins, and what it is drawn from. The remote configuration may say otherwise.
internal sealed record PracticeSessionRules
{
    private const string Key = "t3_practice_session_";

    /// How many modules the learner has to complete first.
    public int UnlockIndex { get; init; } = 3;

    public int EndIndex { get; init; } = 19;

    /// Types of cards whose lessons are practised again.
    public IReadOnlyList<string> IncludedNodes { get; init; } =
        ["practice", "strum", "skill_jam", "skill_practice", "skill_quiz"];

    /// Modules count as progress if their names contain one of these.
    public IReadOnlyList<string> SearchTermsStandard { get; init; } = ["module", "user_journey"];

    public IReadOnlyList<string> SearchTermsBaritone { get; init; } = ["module_bar"];

    /// These count on either path.
    public IReadOnlyList<string> SearchTermsDefault { get; init; } = ["chords", "strum"];

    public static PracticeSessionRules Read(IRemoteConfig config)
    {
        PracticeSessionRules rules = new();
        if (!config.GetBool(Key + "rc_enable"))
            return rules;
        var (start, end) = (config.GetInt(Key + "start_index"), config.GetInt(Key + "end_index"));
        if (start >= 0 || end >= 0)
            rules = rules with { UnlockIndex = start, EndIndex = end };
        return rules with
        {
            IncludedNodes = ReadList("included_nodes", "nodes") ?? rules.IncludedNodes,
            SearchTermsStandard = ReadList("search_terms_standard", "terms") ?? rules.SearchTermsStandard,
            SearchTermsBaritone = ReadList("search_terms_baritone", "terms") ?? rules.SearchTermsBaritone,
            SearchTermsDefault = ReadList("search_terms_default", "terms") ?? rules.SearchTermsDefault,
        };

        IReadOnlyList<string>? ReadList(string key, string member)
        {
            var text = config.GetString(Key + key);
            return text.Length > 0 && JsonNode.Parse(text)[member] is { Kind: JsonKind.Array } list
                ? [.. list.Items.Select(static item => item.AsText)] : null;
        }
    }
}
