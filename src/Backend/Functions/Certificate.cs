namespace Backend;

/// What stands on a certificate.
public sealed record Certificate(string Template, string Name, string Date);
