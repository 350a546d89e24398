using Modules.Init;

namespace Modules.Deeplinks;

/// <summary>How a link came.</summary>
public enum DeeplinkType
{
    Unknown,
    Install,
    Launch,
    Running,
}

public interface IDeeplinksConfig
{
    /// <summary>The host of the service that knows where links lead.</summary>
    string Domain { get; }

    /// <summary>The first that fits decides.</summary>
    IReadOnlyList<Deeplinks.Scheme> Schemes { get; }

    /// <summary>In place of the real one, for developers.</summary>
    string EditorLaunchUrl { get; }

    string EditorInstallReferrer { get; }

    bool EditorForceFirstLaunch { get; }
}

public sealed record DeeplinksConfig(string Domain, IReadOnlyList<Deeplinks.Scheme> Schemes) : IDeeplinksConfig
{
    public string EditorLaunchUrl { get; init; } = "";

    public string EditorInstallReferrer { get; init; } = "";

    public bool EditorForceFirstLaunch { get; init; }

    /// <summary>One that was registered before wins.</summary>
    public void CreateRecipe()
    {
        if (ServiceManager.HasRecipeFor(typeof(IDeeplinksConfig)))
            return;
        ServiceManager.AddRecipe(new Func<IDeeplinksConfig>(() => this));
        Deeplinks.Note("DeeplinksConfig recipe added successfully");
    }
}
