using System.Globalization;

namespace Orvo.Workflow.V1;

/// <summary>Shows a popup, and jumps to the node that belongs to the pressed button.</summary>
internal sealed class Popup(NodeFields fields) : IMacro
{
    /// <summary>The variable with the text of the pressed button.</summary>
    private const string ChoiceVariable = "popup_choice";

    /// <summary>The variable with the index of the pressed button.</summary>
    private const string IndexVariable = "popup_index";

    private readonly string _template = fields.Text("template", "IAM/ModalWithButton");
    private readonly IReadOnlyDictionary<string, string?> _parameters =
        fields.Texts("parameters") ?? new Dictionary<string, string?>();

    /// <summary>The next nodes by the buttons' indices. They have priority over those by text.</summary>
    private readonly IReadOnlyList<JsonNode> _nextByIndex = fields.List("Choices") ?? [];

    /// <summary>The next nodes by the buttons' texts.</summary>
    private readonly IReadOnlyDictionary<string, string?> _nextByText =
        fields.Texts("OnButton") ?? new Dictionary<string, string?>();

    private readonly string? _next = fields.Text("next");

    public void Emit(string name, ITargetMachine machine)
    {
        var address = machine.SourceMapAddress;
        Question.Emit(
            machine, "popup",
            engine =>
            {
                var parameters = InterpolateParameters(engine);
                engine.SetVariable("%" + ChoiceVariable, null);
                engine.SetVariable("%" + IndexVariable, null);
                return effects => DisplayPopup(engine, effects, parameters, address);
            },
            // If the program ends, the popup counts as closed.
            unanswered: Macro.JumpLocal(_next, address));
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
            state[ChoiceVariable] = choice;
            state[IndexVariable] = index.ToString(CultureInfo.InvariantCulture);
            state[State.FiberProgramCounterKey] = Macro.JumpLocal(TargetOf(index, choice), address);
        }
        finally
        {
            // If the popup can't be shown, this run of the workflow ends.
            engine.ResetFiber(state);
        }
    }

    private string? TargetOf(int index, string? choice) =>
        index >= 0 && index < _nextByIndex.Count ? _nextByIndex[index].AsText
        : choice is not null && _nextByText.TryGetValue(choice, out var target) ? target
        : _next;
}
