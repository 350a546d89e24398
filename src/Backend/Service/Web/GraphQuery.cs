using System.Text.RegularExpressions;

namespace Backend;

/// <summary>A member that a query selects, with its alias, its arguments, and the selected members inside it.</summary>
internal sealed record Selection(
    string Name, string Alias, IReadOnlyDictionary<string, string> Arguments, IReadOnlyList<Selection> Members);

/// <summary>Parses the part of GraphQL that shop pages need: one query of nested members with aliases and plain
/// arguments.</summary>
internal sealed partial class GraphQuery
{
    /// <summary>How many members a query may select in all, since a short query can have a large answer.</summary>
    private const int MaxMembers = 200;

    private readonly List<string> _tokens;
    private int _position;
    private int _memberCount;

    private GraphQuery(string text) =>
        _tokens = [.. TokenPattern().Matches(text).Select(static m => m.Value).Where(IsToken)];

    private string CurrentToken => _position < _tokens.Count ? _tokens[_position] : "";

    /// <exception cref="FormatException">The text is no such query; the message tells where.</exception>
    public static IReadOnlyList<Selection> Parse(string text)
    {
        GraphQuery query = new(text);
        if (query.CurrentToken == "query")
        {
            while (query.CurrentToken is not ("{" or ""))
                query._position++;
        }

        var members = query.ParseMembers(JsonNode.MaxDepth);
        return query.CurrentToken == "" ? members : throw query.CreateUnexpectedTokenError();
    }

    private List<Selection> ParseMembers(int depth)
    {
        if (depth == 0)
            throw new FormatException("The query is nested too deeply.");
        Expect("{");
        List<Selection> members = [];
        while (CurrentToken != "}")
        {
            if (++_memberCount > MaxMembers)
                throw new FormatException("The query asks for too much.");
            var alias = ParseName();
            var name = TrySkip(":") ? ParseName() : alias;
            var arguments = CurrentToken == "(" ? ParseArguments() : [];
            members.Add(new(name, alias, arguments, CurrentToken == "{" ? ParseMembers(depth - 1) : []));
        }

        Expect("}");
        return members;
    }

    private Dictionary<string, string> ParseArguments()
    {
        Dictionary<string, string> arguments = [];
        Expect("(");
        while (CurrentToken != ")")
        {
            var name = ParseName();
            Expect(":");
            arguments[name] = CurrentToken.StartsWith('"') ? JsonNode.Parse(CurrentToken).AsText : CurrentToken;
            _position++;
        }

        Expect(")");
        return arguments;
    }

    private string ParseName() =>
        CurrentToken.Length > 0 && (char.IsLetter(CurrentToken[0]) || CurrentToken[0] == '_')
            ? _tokens[_position++] : throw CreateUnexpectedTokenError();

    private bool TrySkip(string token)
    {
        if (CurrentToken != token)
            return false;
        _position++;
        return true;
    }

    private void Expect(string token)
    {
        if (!TrySkip(token))
            throw CreateUnexpectedTokenError();
    }

    private FormatException CreateUnexpectedTokenError() => new(_position < _tokens.Count
        ? $"Unexpected \"{CurrentToken}\" at word {_position + 1} of the query."
        : "The query ends too early.");

    private static bool IsToken(string token) => token[0] is not ('#' or ',') && !char.IsWhiteSpace(token[0]);

    /// <summary>Matches a comment, a string, a word, white space or one character. A string without an end matches as
    /// well: otherwise each of its escaped quotes would be tried as a new beginning.</summary>
    [GeneratedRegex("""#[^\n]*|"(?:\\.|[^"\\])*"?|[\w.-]+|\s+|.""")]
    private static partial Regex TokenPattern();
}
