namespace Orvo.Core;

/// Marks a record for whose members cursors are generated: `CursorIsLeftHanded` for `IsLeftHanded`.
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class GenerateCursorsAttribute : Attribute;
