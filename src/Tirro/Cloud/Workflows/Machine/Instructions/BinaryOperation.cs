using System.Globalization;

namespace Orvo.Workflow.Instructions;

/// <summary>Combines a variable with a value, and stores the result in the variable.</summary>
public sealed class BinaryOperation(
    Opcode operation, Func<IExecutionEngine, string> symbol, Func<IExecutionEngine, string?> rhs) : Instruction
{
    private readonly BinaryExpression _expr = new(operation);

    public BinaryOperation(Opcode operation, string symbol, Func<IExecutionEngine, string?> rhs)
        : this(operation, _ => symbol, rhs)
    {
    }

    public override void Execute(IExecutionEngine engine)
    {
        var right = rhs(engine);
        var variable = symbol(engine);
        engine.SetVariable(variable, Update(engine.GetVariable(variable), right));
        base.Execute(engine);
    }

    /// <summary>Returns the variable's new value. A comparison gives "True" if it holds, and null if it
    /// doesn't.</summary>
    public string? Update(string? left, string? right) => _expr.Compute(left, right) switch
    {
        string text => text,
        double number => number.ToString(CultureInfo.InvariantCulture),
        bool holds => holds ? bool.TrueString : null,
        _ => throw new InvalidOperationException("A date can't be kept in a variable."),
    };
}
