using Backend;
using Orvo.Workflow;

namespace Ostra.Cloud.Firebase;

/// <summary>Compiles the published graphs, but only those that have changed.</summary>
internal sealed class GraphCompiler
{
    /// <summary>A graph with none of these keys is a draft.</summary>
    private static readonly string[] PublishKeys = ["publish", "publish_dev", "testers", "deploy"];

    private readonly HashSet<string> _uniqueNamesGlobal = [];
    private Dictionary<string, (string Json, WorkflowProgram? Program)> _programs = [];

    /// <summary>Compiles all graphs. May be called on any thread, but not concurrently.</summary>
    public WorkflowLibrary ParseWorkflows(DataSnapshot graphs)
    {
        // Unique names depend on all graphs before, so that every graph has to be compiled again.
        if (_uniqueNamesGlobal.Count > 0)
            _programs = [];
        _uniqueNamesGlobal.Clear();
        _programs = graphs.Children.Where(static g => PublishKeys.Any(g.HasChild)).ToDictionary(
            static g => g.Key!, g => g.GetRawJsonValue() is var json && _programs.TryGetValue(g.Key!, out var compiled)
                && compiled.Json == json
                    ? compiled
                    : (json ?? "", Assemble(g.Key!, json ?? "")));
        return new(
            _programs.Values.Select(static k => k.Program).OfType<WorkflowProgram>(),
            _programs.Where(static k => k.Value.Program is null).Select(static k => k.Key));
    }

    /// <summary>Compiles a graph. Null if it isn't meant for this version, or can't be read.</summary>
    private WorkflowProgram? Assemble(string id, string json)
    {
        try
        {
            var graph = JsonNode.Parse(json);
            return Deployments.CheckWorkflowPlatformAndVersion(WorkflowDeployment.FromJson(graph["deploy"]))
                ? GraphAssembler.Assemble(id, graph, _uniqueNamesGlobal)
                : null;
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            Log.Warning($"[track] Disabled {id} due to {error.Message}");
            return null;
        }
    }
}
