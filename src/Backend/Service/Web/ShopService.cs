using System.Globalization;
using System.Net;

namespace Backend;

/// <summary>Answers GraphQL queries about merchandise from the shop's file, which is read again for each
/// query.</summary>
internal sealed class ShopService(string file)
{
    /// <summary>The argument that limits the number of items.</summary>
    private const string LimitArgument = "first";

    /// <summary>The argument that searches for words.</summary>
    private const string SearchArgument = "query";

    /// <summary>Runs queries on a quarter of the cores, since a short one can need much work.</summary>
    private static readonly CpuQueue Queue = new(Math.Max(1, Environment.ProcessorCount / 4));

    public async Task<HttpResponseMessage> AnswerAsync(HttpRequestMessage request)
    {
        if (request.Method != HttpMethod.Post || request.Content is null)
            return WebResponses.Error(HttpStatusCode.MethodNotAllowed, "POST a query.");
        try
        {
            var query = await request.Content.ReadAsStringAsync();
            return await Queue.RunAsync(HostRouter.AddressOf(request), "", () => Answer(query));
        }
        catch (FormatException error)
        {
            // GraphQL clients expect errors in the answer, with status 200.
            var entry = JsonNode.Object();
            entry["message"] = error.Message;
            return WebResponses.Json(("errors", JsonNode.Array(entry)));
        }
    }

    private HttpResponseMessage Answer(string query)
    {
        var members = GraphQuery.Parse(query);
        var shop = File.Exists(file) ? JsonNode.Parse(File.ReadAllBytes(file)) : JsonNode.Object();
        return WebResponses.Json(("data", SelectMembers(ShopCatalogue.ToQueryStructure(shop), members)));
    }

    private static JsonNode SelectMembers(JsonNode from, IReadOnlyList<Selection> members)
    {
        if (members.Count == 0 || from.Kind is not (JsonKind.Array or JsonKind.Object))
            return from.Exists ? from : JsonNode.Null();
        if (from.Kind == JsonKind.Array)
            return JsonNode.Array(from.Items.Select(item => SelectMembers(item, members)));
        var picked = JsonNode.Object();
        foreach (var member in members)
            picked[member.Alias] = SelectMembers(ApplyArguments(from[member.Name], member.Arguments), member.Members);
        return picked;
    }

    /// <summary>Applies a member's arguments: search, limit, or any others, which select the first item that has these
    /// values.</summary>
    private static JsonNode ApplyArguments(JsonNode node, IReadOnlyDictionary<string, string> arguments)
    {
        var filters = arguments.Where(static a => a.Key is not (LimitArgument or SearchArgument)).ToList();
        if (filters.Count > 0)
            return node.Items.FirstOrDefault(item => filters.All(w => item[w.Key].AsText == w.Value), JsonNode.Missing);
        if (arguments.TryGetValue(SearchArgument, out var searchText))
            node = ShopCatalogue.Search(node, searchText);
        if (!arguments.TryGetValue(LimitArgument, out var text))
            return node;
        if (!int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var count))
            throw new FormatException($"\"{text}\" is no number of items.");
        if (node.Kind == JsonKind.Array)
            return JsonNode.Array(node.Items.Take(count));
        var shortened = JsonNode.Object();
        foreach (var (name, value) in node.Members)
            shortened[name] = value.Kind == JsonKind.Array ? JsonNode.Array(value.Items.Take(count)) : value;
        return shortened;
    }
}
