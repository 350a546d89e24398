/*
 * Reads the packaged page documents and reports members that the record of an item doesn't know.
 * No list of names is needed: each item is read into its record and written again, and what is
 * missing afterwards was not understood. FindItems collects the items, Fill replaces their values,
 * and Compare finds the lost names.
 */
using System.Reflection;
using Tirro.Shell;

namespace Pages.Tests;

/// <summary>Finds misspelt names in the documents of pages.</summary>
public sealed class CardItemTests
{
    private static readonly string Pages = Path.Combine(Folders.Packaged, "pages");

    /// <summary>
    /// Maps each type name in a GenerateJson attribute to the class that carries it. A name used by
    /// two classes throws here.
    /// </summary>
    private static readonly Dictionary<string, Type> Records = typeof(CardItem).Assembly.GetTypes()
        .SelectMany(static type => type.GetCustomAttribute<GenerateJsonAttribute>()?.Types ?? [], ValueTuple.Create)
        .ToDictionary(static pair => pair.Item2, static pair => pair.Item1);

    [Fact]
    public void CardsKnowAllMembersOfTheirItems()
    {
        string[] errors =
        [
            .. from file in Directory.EnumerateFiles(Pages, "*.json", SearchOption.AllDirectories)
            from item in FindItems(JsonNode.Parse(File.ReadAllText(file)))
            from member in FindUnknown(item)
            select $"{Path.GetFileName(file)}: {NameOf(item)} has an unknown \"{member}\".",
        ];
        Assert.True(errors is [], string.Join('\n', errors));
    }

    private static string NameOf(JsonNode item) =>
        $"the {(item.Has("macro") ? item["macro"] : item["type"]).AsText} \"{item["id"].AsText}\"";

    private static IEnumerable<JsonNode> FindItems(JsonNode document) =>
        document.Items.SelectMany(FindItems).Concat(document.Has("type") || document.Has("macro") ? [document] : []);

    /// <summary>Returns the members that are gone once the item has been read and written, whatever their
    /// value.</summary>
    private static IEnumerable<string> FindUnknown(JsonNode item)
    {
        // The record is chosen from the item as it stands, because Fill overwrites "type" and
        // "macro" too.
        var record = item.Has("macro") ? typeof(MacroItem) : Records.GetValueOrDefault(item["type"].AsText);
        if (record is null)
            return ["type"];
        // A value may be the default, which isn't written.
        return FindLost(Fill(item, 0)).Intersect(FindLost(Fill(item, 7)));

        // Reflection needs a constructor that takes the node and a ToJson method with one
        // parameter in each record.
        IEnumerable<string> FindLost(JsonNode filled) => Compare(filled, (JsonNode)record.GetMethod("ToJson")!.Invoke(
            Activator.CreateInstance(record, filled), null)!);
    }

    /// <summary>
    /// Arrays are compared pair by pair up to the shorter length. A missing member is reported by
    /// its key alone, without going into its value.
    /// </summary>
    private static IEnumerable<string> Compare(JsonNode item, JsonNode written) => item.Kind == JsonKind.Array
        ? item.Items.Zip(written.Items).SelectMany(static pair => Compare(pair.First, pair.Second))
        : item.Members.SelectMany(member => written.Has(member.Key) ? Compare(member.Value, written[member.Key])
            : [member.Key]);

    /// <summary>Replaces all values, also those that a template computes.</summary>
    private static JsonNode Fill(JsonNode node, int value) => node.Kind switch
    {
        JsonKind.Array => node.Items.Select(item => Fill(item, value)).ToJsonArray(),
        JsonKind.Object when !node.Has("$") =>
            JsonNode.Object(node.Members.Select(member => (member.Key, Fill(member.Value, value)))),
        _ => value,
    };
}
