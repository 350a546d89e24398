using Orvo.Remoting;

namespace Tirro.DailyPractice;

/// <summary>When the daily practice is unlocked, and which lessons it repeats. The remote configuration can override
/// these defaults.</summary>
internal sealed record PracticeSessionRules
{
    public const string ConfigKeyStart = "t3_practice_session_start_index";
    public const string ConfigKeyEnd = "t3_practice_session_end_index";
    public const string IncludedNodesKey = "t3_practice_session_included_nodes";
    public const string StandardKey = "t3_practice_session_search_terms_standard";
    public const string BaritoneKey = "t3_practice_session_search_terms_baritone";
    public const string DefaultKey = "t3_practice_session_search_terms_default";

    /// <summary>The number of completed modules that unlock the daily practice.</summary>
    public int ModulesToUnlock { get; init; } = 3;

    /// <summary>The last module for which <see cref="PracticeSessionsManager.LogAllPossibleNodesPerLevel"/> lists
    /// tasks.</summary>
    public int LastLoggedModule { get; init; } = 19;

    /// <summary>The card types of the lessons that are repeated.</summary>
    public IReadOnlyList<string> IncludedNodes { get; init; } =
        ["practice", "strum", "skill_jam", "skill_practice", "skill_quiz"];

    /// <summary>A module of the standard path counts as progress if its name contains one of these terms.</summary>
    public IReadOnlyList<string> SearchTermsStandard { get; init; } = ["module", "user_journey"];

    /// <summary>A module of the baritone path counts as progress if its name contains one of these terms.</summary>
    public IReadOnlyList<string> SearchTermsBaritone { get; init; } = ["module_bar"];

    /// <summary>A module of either path counts as progress if its name contains one of these terms.</summary>
    public IReadOnlyList<string> SearchTermsDefault { get; init; } = ["chords", "strum"];

    /// <summary>Reads the rules. Lists that are missing or damaged keep their defaults.</summary>
    public static PracticeSessionRules Read(IRemoteConfig config)
    {
        PracticeSessionRules rules = new();
        if (!config.GetBool("t3_practice_session_rc_enable"))
            return rules;
        var (start, end) = (config.GetInt(ConfigKeyStart), config.GetInt(ConfigKeyEnd));
        if (start >= 0 || end >= 0)
            rules = rules with { ModulesToUnlock = start, LastLoggedModule = end };
        return rules with
        {
            IncludedNodes = ReadList(IncludedNodesKey, "nodes") ?? rules.IncludedNodes,
            SearchTermsStandard = ReadList(StandardKey, "terms") ?? rules.SearchTermsStandard,
            SearchTermsBaritone = ReadList(BaritoneKey, "terms") ?? rules.SearchTermsBaritone,
            SearchTermsDefault = ReadList(DefaultKey, "terms") ?? rules.SearchTermsDefault,
        };

        IReadOnlyList<string>? ReadList(string key, string member)
        {
            try
            {
                var text = config.GetString(key);
                return text.Length > 0 && JsonNode.Parse(text)[member] is { Kind: JsonKind.Array } list
                    ? [.. list.Items.Select(static item => item.AsText)] : null;
            }
            catch (FormatException error)
            {
                Log.Warning($"[PracticeSessions] {key} isn't used: {error.Message}");
                return null;
            }
        }
    }
}
