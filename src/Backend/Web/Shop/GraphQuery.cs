using System.Text.RegularExpressions;

namespace Backend;

/// <summary>A member that a query selects, with its alias, its arguments, and the selected members inside it.</summary>
internal sealed record Selection(
    string Name, string Alias, IReadOnlyDictionary<string, string> Arguments, IReadOnlyList<Selection> Members);

/// <summary>Parses the part of GraphQL that shop pages need: one query of nested members with aliases and plain
/// arguments.</summary>
internal sealed partial class GraphQuery
{
    /// <summary>The limit of all members in a query, since a short query can have a large answer.</summary>
    private const int MaxMembers = 200;

    private readonly List<string> _words;
    private int _at;
    private int _count;

    private GraphQuery(string text) => _words = [.. Words().Matches(text).Select(static m => m.Value).Where(IsWord)];

    private string Next => _at < _words.Count ? _words[_at] : "";

    /// <exception cref="FormatException">The text is no such query; the message tells where.</exception>
    public static IReadOnlyList<Selection> Parse(string text)
    {
        GraphQuery query = new(text);
        if (query.Next == "query")
        {
            while (query.Next is not ("{" or ""))
                query._at++;
        }

        var members = query.Members(JsonNode.MaxDepth);
        return query.Next == "" ? members : throw query.Unexpected();
    }

    private List<Selection> Members(int depth)
    {
        if (depth == 0)
            throw new FormatException("The query is nested too deeply.");
        Expect("{");
        List<Selection> members = [];
        while (Next != "}")
        {
            if (++_count > MaxMembers)
                throw new FormatException("The query asks for too much.");
            var alias = Name();
            var name = Skip(":") ? Name() : alias;
            var arguments = Next == "(" ? Arguments() : [];
            members.Add(new(name, alias, arguments, Next == "{" ? Members(depth - 1) : []));
        }

        Expect("}");
        return members;
    }

    private Dictionary<string, string> Arguments()
    {
        Dictionary<string, string> arguments = [];
        Expect("(");
        while (Next != ")")
        {
            var name = Name();
            Expect(":");
            arguments[name] = Next.StartsWith('"') ? JsonNode.Parse(Next).AsText : Next;
            _at++;
        }

        Expect(")");
        return arguments;
    }

    private string Name() =>
        Next.Length > 0 && (char.IsLetter(Next[0]) || Next[0] == '_') ? _words[_at++] : throw Unexpected();

    private bool Skip(string word)
    {
        if (Next != word)
            return false;
        _at++;
        return true;
    }

    private void Expect(string word)
    {
        if (!Skip(word))
            throw Unexpected();
    }

    private FormatException Unexpected() => new(_at < _words.Count
        ? $"Unexpected \"{Next}\" at word {_at + 1} of the query."
        : "The query ends too early.");

    private static bool IsWord(string word) => word[0] is not ('#' or ',') && !char.IsWhiteSpace(word[0]);

    /// <summary>Matches a comment, a string, a word, white space or one character. A string without an end matches as
    /// well: otherwise each of its escaped quotes would be tried as a new beginning.</summary>
    [GeneratedRegex("""#[^\n]*|"(?:\\.|[^"\\])*"?|[\w.-]+|\s+|.""")]
    private static partial Regex Words();
}
