using Tirro.Levels;
using Tirro.Shell;

namespace Tirro.Home;

/// <summary>Replaces the placeholder for the learner's levels by their card. There is none until the levels have loaded,
/// or if the learner doesn't want to see them.</summary>
internal static class ProgressionWidgetState
{
    public static JsonNode Process(JsonNode page) =>
        JsonMacroExpand.PerformContentMacroExpansion(page, new Dictionary<string, JsonMacroExpand.Macro>
        {
            ["progression_widget"] = static _ => RenderProgressionWidget(),
        });

    private static IEnumerable<JsonNode> RenderProgressionWidget() =>
        ProgressionManager.Instance?.ProgressionReadyPromise is { IsResolved: true }
        && Progression.ProgressionData.Value.UseProgressTrackers
            ? [new ProgressionWidgetItem { Id = "progression_widget" }.ToJson()] : [];
}
