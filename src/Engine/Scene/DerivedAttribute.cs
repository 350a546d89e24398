namespace Engine;

/// <summary>Marks a property that is computed from others, so that copies leave it out.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class DerivedAttribute : Attribute;
