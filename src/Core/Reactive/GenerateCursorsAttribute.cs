namespace Orvo.Core;

/// <summary>Marks a record for whose members cursors are generated: <c>CursorIsLeftHanded</c> for <c>IsLeftHanded</c>.
/// A cursor observes and changes one part of a larger value.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class GenerateCursorsAttribute : Attribute;
