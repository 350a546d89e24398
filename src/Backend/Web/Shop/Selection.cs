namespace Backend;

/// One member that a query asks for: under which name, which of its items, and which of their members.
internal sealed record Selection(
    string Name, string Alias, IReadOnlyDictionary<string, string> Arguments, IReadOnlyList<Selection> Members);
