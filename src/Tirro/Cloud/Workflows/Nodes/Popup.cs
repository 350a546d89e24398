using System.Globalization;

namespace Orvo.Workflow.V1;

/// Shows a popup, and goes on by the button that was chosen.
internal sealed class Popup(NodeFields fields) : IMacro
{
    private readonly string _template = fields.Text("template", "IAM/ModalWithButton");
    private readonly IReadOnlyDictionary<string, string?> _parameters =
        fields.Texts("parameters") ?? new Dictionary<string, string?>();

    /// By the button's place.
    private readonly IReadOnlyList<JsonNode> _choices = fields.List("Choices") ?? [];

    /// By the button's words.
    private readonly IReadOnlyDictionary<string, string?> _onButton =
        fields.Texts("OnButton") ?? new Dictionary<string, string?>();

    private readonly string? _next = fields.Text("next");

    public void Emit(string name, ITargetMachine tm)
    {
        var address = tm.SourceMapAddress;
        Macro.Do(tm, "popup", engine =>
        {
            var parameters = InterpolateParameters(engine);
            engine.RequestExternalSideEffect(
                effects => DisplayPopup(engine, effects, parameters, address).LogErrors());
        });
        Hold.Emit(tm);
    }

    private Dictionary<string, string> InterpolateParameters(IExecutionEngine engine) =>
        _parameters.ToDictionary(static p => p.Key, p => engine.InterpolateString(p.Value));

    private async Task DisplayPopup(
        IExecutionEngine engine, IWorkflowEffectDelegate effects, Dictionary<string, string> parameters, string address)
    {
        Dictionary<string, string?> state = new() { [State.FiberProgramCounterKey] = null };
        try
        {
            var xml = await effects.AssetProvider.Text(_template + ".xml");
            var (index, choice) = await effects.ShowTemplate(
                _template, parameters, xml, $"{engine.WorkflowId}:{engine.FiberId}");
            state["popup_choice"] = choice;
            state["popup_index"] = index.ToString(CultureInfo.InvariantCulture);
            state[State.FiberProgramCounterKey] = Macro.JumpLocal(TargetOf(index, choice), address);
        }
        finally
        {
            // What can't be shown ends there.
            engine.ResetFiber(state);
        }
    }

    private string? TargetOf(int index, string? choice) =>
        index >= 0 && index < _choices.Count ? _choices[index].AsText
        : choice is not null && _onButton.TryGetValue(choice, out var target) ? target
        : _next;
}
