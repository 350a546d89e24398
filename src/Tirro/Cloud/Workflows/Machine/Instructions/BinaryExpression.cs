using System.Text.RegularExpressions;

namespace Orvo.Workflow.Instructions;

/// <summary>Compares or combines two texts.</summary>
public readonly record struct BinaryExpression(Opcode Operation)
{
    /// <summary>Numbers that differ by less are equal. It is so small that only equal numbers are.</summary>
    private const double EqualityTolerance = 4e-323;

    /// <summary>The longest time for a published regular expression, which must not hold up the application. A workflow
    /// that exceeds it is disabled, so this is longer than a sound one needs on a busy computer.</summary>
    private static readonly TimeSpan RegexTimeout = TimeSpan.FromMilliseconds(250);

    /// <summary>Whether a comparison holds. False for operations that aren't comparisons.</summary>
    public bool IsTrueFor(string? left, string? right) => Compute(left, right) is true;

    /// <summary>Returns a text, a boolean, a number or a date.</summary>
    /// <exception cref="RegexMatchTimeoutException">The regular expression takes too long.</exception>
    public object Compute(string? left, string? right)
    {
        var (a, b) = Operation.HasFlag(Opcode.FlipOperands) ? (right ?? "", left ?? "") : (left ?? "", right ?? "");
        return (Operation & Opcode.OpcodeMask) switch
        {
            Opcode.Nop => "",
            Opcode.StringConcat => a + b,
            Opcode.StringContains => a.Contains(b, StringComparison.Ordinal),
            Opcode.StringRegex => Regex.IsMatch(a, b, RegexOptions.CultureInvariant, RegexTimeout),
            Opcode.StringEq => NegateIfFlagged(a == b),
            Opcode.StringLt => NegateIfFlagged(string.CompareOrdinal(a, b) < 0),
            Opcode.NumberEq =>
                NegateIfFlagged(Math.Abs(Instruction.ToNumber(a) - Instruction.ToNumber(b)) < EqualityTolerance),
            Opcode.NumberLt => NegateIfFlagged(Instruction.ToNumber(a) < Instruction.ToNumber(b)),
            Opcode.DateEq => NegateIfFlagged(Instruction.ToDate(a) == Instruction.ToDate(b)),
            Opcode.DateLt => NegateIfFlagged(Instruction.ToDate(a) < Instruction.ToDate(b)),
            Opcode.DateAdd => Instruction.ToDate(a) + Instruction.ToTimespan(b),
            Opcode.DateNextTimeOfDay => Instruction.NextTimeOfDay(Instruction.ToDate(a), b),
            Opcode.DateNextDayOfWeek => Instruction.NextDayOfWeek(Instruction.ToDate(a), b),
            Opcode.DateNextDayOfMonth => Instruction.NextDayOfMonth(Instruction.ToDate(a), b),
            Opcode.NumberAdd => Instruction.ToNumber(a) + Instruction.ToNumber(b),
            Opcode.NumberSubtract => Instruction.ToNumber(a) - Instruction.ToNumber(b),
            Opcode.NumberMultiply => Instruction.ToNumber(a) * Instruction.ToNumber(b),
            Opcode.NumberDivide => Instruction.ToNumber(a) / Instruction.ToNumber(b),
            _ => throw new InvalidOperationException($"{Operation} is no operation."),
        };
    }

    private bool NegateIfFlagged(bool result) => result != Operation.HasFlag(Opcode.NegateResult);
}
