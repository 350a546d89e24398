namespace Engine;

/// <summary>A member that only shows others in another way. A copy leaves it out: it follows from them.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class DerivedAttribute : Attribute;
