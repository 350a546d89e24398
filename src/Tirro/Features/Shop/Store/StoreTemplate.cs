using System.Globalization;
using System.Text.RegularExpressions;
using System.Web;

namespace Tirro.Shopify;

/// <summary>Creates a page from the store's answer. The template is the page itself; each object with a "$" is replaced
/// by the value of that expression, which is a path in the answer or an object with keywords.</summary>
internal sealed class StoreTemplate(JsonNode answer, Action<string> addStoreUrl)
{
    private const string ExpressionKey = "$";
    private const string FlattenKey = "flatten";

    /// <summary>The prefix of a path that starts at the root of the store's answer, not at the current item.</summary>
    private const string RootPrefix = "::";

    /// <summary>Templates are downloaded, and a bad expression could block the application.</summary>
    private static readonly TimeSpan RegexTimeout = TimeSpan.FromMilliseconds(100);

    public JsonNode Apply(JsonNode template) => ApplyTemplate(answer, template);

    /// <summary>Creates a part of the page from a part of the template. Paths start at the current item of the answer,
    /// <paramref name="json"/>.</summary>
    internal JsonNode ApplyTemplate(JsonNode json, JsonNode template) =>
        template.Has(ExpressionKey) ? Eval(json, template[ExpressionKey])
        : template.Kind is JsonKind.Object or JsonKind.Array ? ApplyTemplateInContainer(json, template)
        : template;

    /// <summary>Applies each item of a template that is a list or an object. Results without a value are left
    /// out.</summary>
    internal JsonNode ApplyTemplateInContainer(JsonNode json, JsonNode template)
    {
        if (template.Kind == JsonKind.Array)
        {
            return JsonNode.Array(template.Items.SelectMany(item => IsFlat(item)
                ? ApplyTemplate(json, item).Items.Where(HasValue)
                : new[] { ApplyTemplate(json, item) }.Where(HasValue)));
        }

        var result = JsonNode.Object();
        foreach (var (key, member) in template.Members)
        {
            var value = ApplyTemplate(json, member);
            if (IsFlat(member))
                AddMembers(result, "", value);
            else if (HasValue(value))
                result[key] = value;
        }

        return result;
    }

    /// <summary>Follows a path of names separated by dots. Items of lists need "element_at".</summary>
    internal JsonNode GetIn(JsonNode json, string path)
    {
        for (; path.StartsWith(RootPrefix, StringComparison.Ordinal); path = path[RootPrefix.Length..])
            json = answer;
        return path.Split('.').Aggregate(json, static (node, name) => node[name]);
    }

    /// <summary>Evaluates an expression, which is a path or an object with keywords. The keywords "from", "order_by"
    /// and "where" choose the data to which one of the others is applied.</summary>
    internal JsonNode Eval(JsonNode data, JsonNode expression)
    {
        if (expression.Kind != JsonKind.Object)
            return GetIn(data, expression.AsText);
        if (expression.Has("from"))
            data = Eval(data, expression["from"]);
        if (expression.Has("order_by"))
            data = Sort(data, expression);
        if (expression.Has("where"))
            data = Filter(data, expression["where"]);
        if (expression.Has("element_at"))
            return ElementAt(data, expression["element_at"]);
        if (expression.Has("select"))
            return Select(data, expression["select"]);
        if (expression.Has("format"))
            return Format(data, expression);
        if (expression.Has("external_url"))
            return RegisterStoreUrl(Eval(data, expression["external_url"]));
        if (expression.Has("if"))
            return ApplyBranch(data, expression);
        if (expression.Has("value"))
            return Eval(data, expression["value"]);
        if (expression.Has("constant"))
            return expression["constant"];
        return ApplyTemplate(data, expression);
    }

    /// <summary>Evaluates a condition. An empty value is false in any comparison. The keyword "not" reverses the
    /// result.</summary>
    internal bool EvalCondition(JsonNode data, JsonNode expression, JsonNode testValue)
    {
        var text = testValue.AsText;
        var holds = text.Length > 0 && Holds();
        return holds != expression.Has("not");

        bool Holds()
        {
            if (expression.Has("greater_than"))
                return testValue.AsDouble > Operand("greater_than").AsDouble;
            if (expression.Has("equal_to"))
                return text == Operand("equal_to").AsText;
            if (expression.Has("matches_regex"))
                return Matches(text, Operand("matches_regex").AsText);
            return testValue.Kind != JsonKind.Boolean || testValue.AsBool;
        }

        JsonNode Operand(string keyword) => ApplyTemplate(data, expression[keyword]);
    }

    private static bool HasValue(JsonNode node) => node is { Exists: true, IsNull: false };

    /// <summary>Returns whether the members of the result are added to the outer list or object, instead of the result
    /// itself.</summary>
    private static bool IsFlat(JsonNode template) => template[ExpressionKey].Has(FlattenKey);

    private static void AddMembers(JsonNode target, string prefix, JsonNode members)
    {
        foreach (var (key, value) in members.Members)
        {
            if (HasValue(value))
                target[prefix + key] = value;
        }
    }

    private static bool Matches(string text, string pattern)
    {
        try
        {
            return Regex.IsMatch(text, pattern, RegexOptions.None, RegexTimeout);
        }
        catch (RegexMatchTimeoutException)
        {
            return false;
        }
    }

    private static JsonNode ElementAt(JsonNode data, JsonNode index) => data.Kind switch
    {
        JsonKind.Object => data[index.AsText],
        JsonKind.Array => data[index.AsInt],
        _ => JsonNode.Missing,
    };

    private JsonNode Sort(JsonNode data, JsonNode expression)
    {
        var order = expression["order_by"];
        return JsonNode.Array(expression["descending"].AsBool
            ? data.Items.OrderByDescending(TextOf, StringComparer.CurrentCulture)
            : data.Items.OrderBy(TextOf, StringComparer.CurrentCulture));

        string TextOf(JsonNode child) => Eval(child, order).AsText;
    }

    private JsonNode Filter(JsonNode data, JsonNode condition)
    {
        return data.Kind switch
        {
            JsonKind.Array => JsonNode.Array(data.Items.Where(Holds)),
            JsonKind.Object => JsonNode.Object(
                data.Members.Where(member => Holds(member.Value)).Select(static member => (member.Key, member.Value))),
            _ => throw new InvalidDataException($"\"where\" needs a list or an object, not {data.Kind}."),
        };

        bool Holds(JsonNode child) => EvalCondition(
            child, condition, condition.Has("from") ? Eval(child, condition["from"]) : child);
    }

    private JsonNode Select(JsonNode data, JsonNode template)
    {
        var isFlat = template[ExpressionKey][FlattenKey].AsBool;
        if (data.Kind != JsonKind.Object)
        {
            return JsonNode.Array(data.Items.Select(child => ApplyTemplate(child, template))
                .SelectMany(result => isFlat ? result.Items : [result]).Where(HasValue));
        }

        var selected = JsonNode.Object();
        foreach (var (key, child) in data.Members)
        {
            var result = ApplyTemplate(child, template);
            if (isFlat)
                AddMembers(selected, key, result);
            else if (HasValue(result))
                selected[key] = result;
        }

        return selected;
    }

    private JsonNode Format(JsonNode data, JsonNode expression)
    {
        object?[] arguments = [.. expression["arguments"].Items.Select(argument => Eval(data, argument).AsText)];
        var text = string.Format(CultureInfo.InvariantCulture, expression["format"].AsText, arguments);
        if (expression["url_encode"].AsBool)
            text = HttpUtility.UrlEncode(text);
        if (!expression.Has("url_parameters"))
            return text;
        var url = Url.Parse(text);
        foreach (var (name, value) in expression["url_parameters"].Members)
            url.AddOrReplaceQueryParameter(name, ApplyTemplate(data, value).AsText);
        return url.ToString();
    }

    /// <summary>Allows a URL to be downloaded from the store, and returns it.</summary>
    private JsonNode RegisterStoreUrl(JsonNode url)
    {
        addStoreUrl(url.AsText);
        return url;
    }

    private JsonNode ApplyBranch(JsonNode data, JsonNode expression)
    {
        var branch = EvalCondition(data, expression, GetIn(data, expression["if"].AsText)) ? "then" : "else";
        return expression.Has(branch) ? ApplyTemplate(data, expression[branch]) : JsonNode.Missing;
    }
}
