/*
 * Two nodes that need a value of the remote configuration, which only an effect can fetch. Each
 * emits a question whose step returns that effect. Once the value has arrived, the effect resets
 * the fiber with a new program counter, and this moves it on: to one of two branches, or to a step
 * that stores the value. Until then the fiber has no answer, and a restart leads back to the
 * node's first step.
 */
using System.Text.RegularExpressions;
using Orvo.Workflow.Instructions;

namespace Orvo.Workflow.V1;

/// <summary>Branches by a value of the remote configuration.</summary>
internal sealed class AppCondition(NodeFields fields) : IMacro
{
    private readonly string _key = fields.Text("key", "");
    private readonly string? _value = fields.Text("value");
    private readonly BinaryExpression _condition = new(fields.Operation("condition"));
    private readonly string? _next = fields.Text("next");
    private readonly string? _onReject = fields.Text("onReject");

    public void Emit(string name, ITargetMachine machine)
    {
        var address = machine.SourceMapAddress;
        Question.Emit(
            machine, "read_value",
            engine =>
            {
                // Variables are filled in while the step runs, before the configuration is
                // fetched, so later changes to them don't affect the comparison.
                var value = engine.InterpolateString(_value);
                return effects => EvaluateCondition(engine, effects, value, address);
            },
            // If the program ends before there is an answer, the node starts again.
            unanswered: address + "/");
    }

    private async Task EvaluateCondition(
        IExecutionEngine engine, IWorkflowEffectDelegate effects, string value, string address)
    {
        var configured = await effects.GetConfigurationValue(_key);
        engine.ResetFiber(new Dictionary<string, string?>
        {
            [State.FiberProgramCounterKey] =
                Macro.JumpLocal(IsRejected(value, configured, address) ? _onReject : _next, address),
        });
    }

    /// <summary>Whether the comparison fails. False for operations that aren't comparisons.</summary>
    private bool IsRejected(string value, string configured, string address)
    {
        try
        {
            // The node's value is the left operand and the configured one the right. Only a result
            // of false rejects; null or a number leads to the next node.
            return _condition.Compute(value, configured) is false;
        }
        catch (RegexMatchTimeoutException)
        {
            Log.Warning($"[track] An expression of {address} takes too long, and counts as no match.");
            return true;
        }
    }
}

/// <summary>Copies a value of the remote configuration into a variable.</summary>
internal sealed class ReadConfiguration(NodeFields fields) : IMacro
{
    private readonly string _key = fields.Text("key", "");
    private readonly string _symbol = fields.Text("symbol", "");

    public void Emit(string name, ITargetMachine machine)
    {
        var read = machine.GenSym("tmp");
        var done = machine.DeclareLabel("done");
        Question.Emit(
            machine, "read", engine => effects => CopyConfigurationAndContinue(engine, effects, read, done),
            unanswered: machine.SourceMapAddress + "/");
        // The effect can only set data of the fiber, so this second step copies the answer to the
        // symbol.
        machine.AppendAt(done, new MachineInstruction(
            engine => engine.SetVariable(_symbol, engine.GetVariable("%" + read))));
    }

    private async Task CopyConfigurationAndContinue(
        IExecutionEngine engine, IWorkflowEffectDelegate effects, string tempVar, string doneLabel)
    {
        var value = await effects.GetConfigurationValue(_key);
        // Value and program counter are set together, so that the last step finds the value. The
        // key has no "%", which only steps put before the name.
        engine.ResetFiber(
            new Dictionary<string, string?> { [tempVar] = value, [State.FiberProgramCounterKey] = doneLabel });
    }
}
