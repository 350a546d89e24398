using Orvo.Workflow.Instructions;

namespace Orvo.Workflow.V1;

/// <summary>Ends the fiber, which is this run of the workflow.</summary>
internal sealed class Halt : IMacro
{
    public void Emit(string name, ITargetMachine machine) => Macro.EndThread(machine);
}

/// <summary>Sets a variable to the value of another one, or to a text in which variables are replaced.</summary>
internal sealed class Set(NodeFields fields) : IMacro
{
    private readonly string _symbol = fields.Text("symbol", "");
    private readonly string? _constant = fields.Text("constant");
    private readonly string? _variable = fields.Text("variable");

    public void Emit(string name, ITargetMachine machine) => Macro.Do(machine, "set", engine => engine.SetVariable(
        _symbol, _variable is null ? engine.InterpolateString(_constant) : engine.GetVariable(_variable)));
}

/// <summary>Sets a variable to the value of another one, or to a text.</summary>
internal sealed class SetVariable(NodeFields fields) : IMacro
{
    private readonly string _symbol = fields.Text("symbol", "");
    private readonly string? _constant = fields.Text("constant");
    private readonly string? _variable = fields.Text("variable");

    public void Emit(string name, ITargetMachine machine)
    {
        if (_variable is null)
            Macro.Do(machine, "set", engine => engine.SetVariable(_symbol, _constant));
        else
            Macro.Do(machine, "copy", engine => engine.SetVariable(_symbol, engine.GetVariable(_variable)));
    }
}

/// <summary>Jumps to another node if a comparison fails, or, if excluded, if it holds.</summary>
internal sealed class Filter(NodeFields fields) : IMacro
{
    private readonly string _symbol = fields.Text("symbol", "");
    private readonly Opcode _condition = fields.Operation("condition");
    private readonly string? _constant = fields.Text("constant");
    private readonly bool _excludeMatches = fields.Bool("excludeMatches");
    private readonly string? _onReject = fields.Text("onReject");

    public void Emit(string name, ITargetMachine machine) => Macro.Branch(
        machine, _condition, engine => engine.GetVariable(_symbol), engine => engine.InterpolateString(_constant),
        Macro.JumpLocal(_onReject, machine.SourceMapAddress), invert: !_excludeMatches);
}

/// <summary>Replaces all occurrences of a text in a variable.</summary>
internal sealed class SubstringReplace(NodeFields fields) : IMacro
{
    private readonly string _symbol = fields.Text("symbol", "");
    private readonly string? _pattern = fields.Text("pattern");
    private readonly string? _replacement = fields.Text("replacement");

    public void Emit(string name, ITargetMachine machine) =>
        Macro.Do(machine, "replace_string", engine => engine.SetVariable(
            _symbol, engine.GetVariable(_symbol).Replace(
                engine.InterpolateString(_pattern), engine.InterpolateString(_replacement), StringComparison.Ordinal)));
}

/// <summary>Starts a copy of this run at each of the nodes, and continues.</summary>
internal sealed class Fork(NodeFields fields) : IMacro
{
    private readonly IReadOnlyList<JsonNode> _fork = fields.List("fork") ?? [];

    public void Emit(string name, ITargetMachine machine)
    {
        foreach (var node in _fork)
            Macro.Jump(machine, Macro.JumpLocal(node.AsText, machine.SourceMapAddress), ExecutionJumpMode.Fork);
        Macro.Append(machine, new MachineInstruction(static _ => true));
    }
}
