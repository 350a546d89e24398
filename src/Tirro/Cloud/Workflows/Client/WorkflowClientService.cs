/*
 * Makes the workflow client available through recipes: Initialize only registers them, and Connect
 * is the one that builds the client. Connect reads the settings of this object back as
 * IWorkflowConfiguration. It then subscribes to the attributes, the user and deep links, which
 * lead to the permission request and to stored campaign parameters.
 */
using System.Text.RegularExpressions;
using Backend;
using Modules.Init;
using Orvo.Core.Utility;
using Orvo.Workflow;
using Ostra.Cloud.Firebase;
using Tamsil.Firebase;

namespace Modules.CloudWorkflows;

/// <summary>Registers the client of the server's flows, and the learner's attributes.</summary>
internal sealed partial class WorkflowClientService : ServicePluginObject, IWorkflowConfiguration
{
    /// <summary>Stands for a missing token in a learner's attributes.</summary>
    private const string NoToken = "StubToken";
    private const int MaxCampaignLength = 100;

    public required string DatabaseUrl { get; init; }

    /// <summary>
    /// The slash at the end matters, because RemoteWorkflowApi resolves method names relative to
    /// this URL: a path of /api/ gives /api/trigger, while /api would lose its last segment and
    /// give /trigger.
    /// </summary>
    public required string BackendUrl { get; init; }

    /// <summary>Executes the flows' effects. Null for the default ones.</summary>
    public WorkflowDelegateObject? WorkflowDelegate { get; init; }

    public IWorkflowEffectDelegate EffectDelegate => WorkflowDelegate ?? Stage.GetState<DefaultWorkflowDelegate>();

    public override void Initialize()
    {
        ServiceManager.AddRecipe(new Func<IWorkflowConfiguration>(() => this));
        ServiceManager.AddRecipe(new Func<Task<IWorkflowClient>>(Connect));
        // Both interfaces are served by one WorkflowClient, so the smoke signal uses the
        // connection of the learner whose events are tracked. The cast holds as long as Connect
        // returns a class that implements both.
        ServiceManager.AddRecipe(new Func<Task<ISmokeSignalClient>>(static async () =>
            (ISmokeSignalClient)await ServiceManager.DependOn<IWorkflowClient>(typeof(ISmokeSignalClient))));
        UserAttributesNode.CreateRecipe();
    }

    private static async Task<IWorkflowClient> Connect()
    {
        var services = ServiceManager.ResolveFor<IWorkflowClient>();
        var (configuration, cloud, user) = await services.Async<IWorkflowConfiguration, Cloud, IAuthenticatedUser>();
        var databaseUrl = configuration.DatabaseUrl;
        var backendUrl = configuration.BackendUrl;
        if (!backendUrl.StartsWith("https", StringComparison.Ordinal))
        {
            Log.Warning(
                "If using a backend with Firebase Hosting redirecting to Cloud Functions, using a http:// scheme may " +
                "result in POST requests being turned into invalid GET requests. Use https:// instead.");
        }

        // The path of the database URL doubles as the app-id parameter of each call to the web
        // service: /apps/demo becomes apps/demo. Moving the application to another node therefore
        // changes its id there, too.
        WorkflowClient client = new(
            cloud, new RemoteWorkflowApi(new Uri(databaseUrl).AbsolutePath.TrimStart('/'), backendUrl),
            cloud.FromUrl(databaseUrl), configuration.EffectDelegate, await services.Service<IExclusiveSession>());
        var (messages, node, attributes, links) = await services.Async<FirebaseNotificationService,
            IDisposableMutableObservable<FirebaseNodeState>, IMutableObservable<UserAttributes>, Deeplinks.Deeplinks>();

        // Learners who can get messages are asked for the permission.
        attributes.Subscribe(_ => AskForPermission(), ObservableSubscription.Cold);
        user.Subscribe(_ => AskForPermission(), ObservableSubscription.Hot);
        links.Deeplink.Subscribe(link => StoreCampaign(link, node), ObservableSubscription.Hot);
        return client;

        // Runs for changes of the attributes as well as of the user, since either the token or the
        // sign-in may come last. The check for NotRequested keeps later changes from asking again
        // once the learner has been asked.
        void AskForPermission()
        {
            if (!string.IsNullOrEmpty(user.Value?.Uid) && attributes.Value.fcm is { Length: > 0 } and not NoToken &&
                messages.PermissionManager.Value == PermissionState.NotRequested)
            {
                _ = messages.PermissionManager.Request();
            }
        }
    }

    /// <summary>Stores the parameters of a link that tell which campaign has brought the learner.</summary>
    private static void StoreCampaign(string? link, IMutableObservable<FirebaseNodeState> attributes)
    {
        // The first of several parameters with the same name wins: utm_source=a followed by
        // utm_source=b stores a.
        foreach (var (name, value) in Url.Parse(link).GetQueryParameters().DistinctBy(static p => p.Name))
        {
            if (name is not null && CampaignParameter().IsMatch(name) && !string.IsNullOrEmpty(value))
            {
                // Each parameter is added to the current state, so other attributes are kept. A
                // value of 130 characters is cut to its first 100, and the Min leaves shorter ones
                // whole.
                attributes.Swap(state => state with
                {
                    Data = state.Data.Assoc(name, value[..Math.Min(value.Length, MaxCampaignLength)]),
                });
            }
        }
    }

    /// <summary>Restricts the names of parameters, since links may come from anywhere, and the name becomes that of a
    /// node.</summary>
    [GeneratedRegex(@"^utm_[a-z0-9_]{1,32}\z")]
    private static partial Regex CampaignParameter();
}
