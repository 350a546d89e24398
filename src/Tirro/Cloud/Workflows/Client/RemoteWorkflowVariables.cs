using Backend;

namespace Modules.CloudWorkflows;

/// <summary>The variables that the server's flows store for a learner. They belong to a state, and the server decides
/// which one is current.</summary>
internal sealed class RemoteWorkflowVariables(DatabaseReference user)
{
    /// <summary>The variable with the step at which a flow continues.</summary>
    public const string ProgramCounter = "_pc";

    /// <summary>Returns a variable's value, or null if it isn't set, or no flow has started yet.</summary>
    public async Task<string?> Get(string key) => await FindNode(key) is { } variable
        ? WorkflowText.From((await variable.GetValueAsync()).Value)
        : null;

    /// <summary>Sets a variable, or removes it if the value is null. Does nothing until a flow has started.</summary>
    public async Task Set(string key, string? value)
    {
        if (await FindNode(key) is { } variable)
            await variable.SetValueAsync(value);
    }

    private async Task<DatabaseReference?> FindNode(string key)
    {
        var state = WorkflowText.From((await user.Child("mutable/current-state").GetValueAsync()).Value);
        return string.IsNullOrEmpty(state) ? null : user.Child("states").Child(state).Child("global").Child(key);
    }
}
