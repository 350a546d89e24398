/*
 * Describes one finger on a fretboard, with equality by value.
 */
namespace Tirro.UI;

public sealed record FretboardFingerDefinition(int StringIndex, int FretIndex, string Label, FingerState FingerState);
