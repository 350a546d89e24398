using System.Net;
using System.Web;

namespace Backend;

/// <summary>Runs the flows that operators define. A flow is a list of effects for an event; they are written to the
/// user's queue in the database, from which the device carries them out. Workflows are more powerful: the device runs
/// them itself, see <see cref="GraphPublisher"/>.</summary>
internal sealed class FlowService(CloudCore cloud, string file)
{
    /// <summary>The variable of a trigger that names the step to continue with, as after an answered popup.</summary>
    private const string StepVariable = "_pc";

    /// <summary>The state in which each user begins.</summary>
    private const string FirstState = "main";

    /// <summary>How many effects a request may cause.</summary>
    private const int MaxEffects = 100;

    public async Task<HttpResponseMessage> AnswerAsync(HttpRequestMessage request)
    {
        var flows = File.Exists(file) ? JsonNode.Parse(await File.ReadAllBytesAsync(file)) : JsonNode.Object();
        switch (request.RequestUri?.AbsolutePath)
        {
            case "/flows/triggers":
                return WebResponses.Json([.. flows.Members.Select(static f => (f.Key, WithoutEffects(f.Value)))]);
            case "/trigger" when request.Content is not null:
                var body = JsonNode.Parse(await request.Content.ReadAsByteArrayAsync());
                if (await cloud.Accounts.FindUserAsync(body["token"].AsText) is not { } user)
                    return WebResponses.Error(HttpStatusCode.Unauthorized, "The token is not valid.");
                var app = HttpUtility.ParseQueryString(request.RequestUri.Query)["app-id"] ?? "";
                AccessRules.CheckNotReserved(app);
                await QueueAsync(
                    new() { NetworkAddress = HostRouter.AddressOf(request), User = user }, app,
                    [.. body["triggers"].Items.SelectMany(t => EffectsOf(flows, t)).Take(MaxEffects)]);
                return WebResponses.Json(("status", "ok"));
            default:
                return WebResponses.Error(HttpStatusCode.NotFound, "There is no such operation.");
        }
    }

    private static JsonNode WithoutEffects(JsonNode flow)
    {
        var publicFlow = flow.DeepCopy();
        publicFlow.Remove("effects");
        publicFlow.Remove("steps");
        return publicFlow;
    }

    private static IEnumerable<JsonNode> EffectsOf(JsonNode flows, JsonNode trigger)
    {
        var flow = flows[trigger["event"].AsText];
        var step = trigger["environment"][StepVariable].AsText;
        return (step.Length == 0 ? flow["effects"] : flow["steps"][step]).Items;
    }

    private Task QueueAsync(Caller caller, string app, IReadOnlyList<JsonNode> effects) =>
        cloud.CommitAsync(caller.NetworkAddress, () =>
        {
            string[] user = [app, "users", caller.Uid!];
            List<NodeWrite> writes = [];
            var now = cloud.Now;
            foreach (var effect in effects)
            {
                // Effects are carried out in the order of their keys.
                var key = $"e{now:d15}-{writes.Count:d3}-{Secrets.Create(3)}";
                writes.Add(new([.. user, "mutable", "effects", key], Tree.FromJson(WithEnvironment(effect))));
            }

            string[] state = [.. user, "mutable", "current-state"];
            if (cloud.Workflows.Read(state) is null)
                writes.Add(new(state, FirstState));
            return cloud.Workflows.StoreWithQuota(caller, writes);
        });

    /// <summary>Adds an environment to an effect that has none, since devices ignore it otherwise. It has a value,
    /// since empty maps aren't stored.</summary>
    private static JsonNode WithEnvironment(JsonNode effect) => effect["environment"].Count > 0
        ? effect
        : effect.With("environment", JsonNode.Object(("empty", true)));
}
