namespace Orvo.UI;

/// Joined to the field of the same name on the component that its owner is linked to.
[AttributeUsage(AttributeTargets.Field)]
public sealed class LinkedFieldAttribute : Attribute;
