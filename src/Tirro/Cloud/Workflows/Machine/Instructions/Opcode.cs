/*
 * Derives four further comparisons each for numbers, texts and dates from equality and less-than,
 * by adding flags that swap the operands or negate the result.
 */
namespace Orvo.Workflow.Instructions;

/// <summary>An operation on two texts. The lower 16 bits select the operation, the others are flags.</summary>
[Flags]
public enum Opcode
{
    Nop = 0,
    StringConcat = 1,
    StringContains = 2,
    StringRegex = 3,
    StringEq = 4,
    StringLt = 5,
    NumberEq = 6,
    NumberLt = 7,
    DateEq = 8,
    DateLt = 9,
    DateAdd = 10,
    DateNextTimeOfDay = 11,
    DateNextDayOfWeek = 12,
    DateNextDayOfMonth = 13,

    /// <summary>Reserved.</summary>
    DateSubtract = 14,
    NumberAdd = 15,
    NumberSubtract = 16,
    NumberMultiply = 17,
    NumberDivide = 18,

    /// <summary>
    /// The operations are consecutive numbers, not single bits, so mask and compare them: HasFlag
    /// would find NumberLt (7) in NumberAdd (15).
    /// </summary>
    OpcodeMask = 0xFFFF,
    FlipOperands = 0x10000,
    NegateResult = 0x20000,

    NumberNe = NegateResult | NumberEq,
    NumberGe = NegateResult | NumberLt,
    NumberGt = FlipOperands | NumberLt,
    /// <summary>
    /// Expresses a &lt;= b as not (b &lt; a), which gives 0x30007.
    /// </summary>
    NumberLe = FlipOperands | NegateResult | NumberLt,
    StringNe = NegateResult | StringEq,
    StringGe = NegateResult | StringLt,
    StringGt = FlipOperands | StringLt,
    StringLe = FlipOperands | NegateResult | StringLt,
    DateNe = NegateResult | DateEq,
    DateGe = NegateResult | DateLt,
    DateGt = FlipOperands | DateLt,
    DateLe = FlipOperands | NegateResult | DateLt,
}
