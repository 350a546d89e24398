using Modules.Init;

namespace Modules.Deeplinks;

/// How a link came.
public enum DeeplinkType
{
    Unknown,
    Install,
    Launch,
    Running,
}

public interface IDeeplinksConfig
{
    /// The host of the service that knows where links lead.
    string Domain { get; }

    /// The first that fits decides.
    IReadOnlyList<Deeplinks.Scheme> Schemes { get; }

    /// In place of the real one, for developers.
    string EditorLaunchUrl { get; }

    string EditorInstallReferrer { get; }

    bool EditorForceFirstLaunch { get; }
}

public sealed record DeeplinksConfig(string Domain, IReadOnlyList<Deeplinks.Scheme> Schemes) : IDeeplinksConfig
{
    public string EditorLaunchUrl { get; init; } = "";

    public string EditorInstallReferrer { get; init; } = "";

    public bool EditorForceFirstLaunch { get; init; }

    /// One that was registered before wins.
    public void CreateRecipe()
    {
        if (ServiceManager.HasRecipeFor(typeof(IDeeplinksConfig)))
            return;
        ServiceManager.AddRecipe(new Func<IDeeplinksConfig>(() => this));
        Deeplinks.Note("DeeplinksConfig recipe added successfully");
    }
}
