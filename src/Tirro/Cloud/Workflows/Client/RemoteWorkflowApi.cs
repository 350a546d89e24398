using System.Text;
using Orvo.Concurrency;
using Orvo.Remoting;

namespace Modules.CloudWorkflows;

/// <summary>Calls the web service that runs the flows.</summary>
internal sealed class RemoteWorkflowApi(string appId, string apiUrl)
{
    private readonly SingleQueueAsync _queue = new();

    /// <summary>Loads the triggers of all published flows, which <see cref="TriggerTable"/> reads.</summary>
    /// <exception cref="HttpRequestException">There is no answer, or it is an error.</exception>
    /// <exception cref="FormatException">The answer is no JSON object.</exception>
    public async Task<JsonNode> GetTriggers()
    {
        using var answer = await NetworkResource.Http.GetAsync(GetApiUrl("flows/triggers"));
        var json = JsonNode.Parse(await answer.EnsureSuccessStatusCode().Content.ReadAsStringAsync());
        return json.Kind == JsonKind.Object ? json : throw new FormatException($"The triggers are a JSON {json.Kind}.");
    }

    /// <summary>Sends events, one call after the other. The body is made when its turn has come, and nothing is sent if
    /// it is null. Failed calls aren't repeated.</summary>
    public Task Trigger(Func<Task<JsonNode?>> makeBody) => _queue.Enqueue(async () =>
    {
        try
        {
            if (await makeBody() is not { } body)
                return;
            using StringContent content = new(body.ToJson(), Encoding.UTF8, "application/json");
            using var answer = await NetworkResource.Http.PostAsync(GetApiUrl("trigger"), content);
            if (!answer.IsSuccessStatusCode)
                Log.Error(await answer.Content.ReadAsStringAsync());
        }
        catch (Exception error)
        {
            Log.Failure(error, $"[WorkflowClient] Trigger failed due to {error}");
        }
    });

    public string GetApiUrl(string method)
    {
        var url = Url.Parse(new Uri(new Uri(apiUrl), method).AbsoluteUri);
        url.AddOrReplaceQueryParameter("app-id", appId);
        return url.ToString();
    }
}
