namespace Orvo.Core;

/// <summary>Marks a record for whose members cursors are generated: `CursorIsLeftHanded` for `IsLeftHanded`.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class GenerateCursorsAttribute : Attribute;
