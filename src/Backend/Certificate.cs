namespace Backend;

/// <summary>The texts of a certificate.</summary>
public sealed record Certificate(string Template, string Name, string Date);
