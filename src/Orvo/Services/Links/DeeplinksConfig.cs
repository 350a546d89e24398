using Modules.Init;

namespace Modules.Deeplinks;

/// <summary>When a link was opened: at the first start, at a later start, or while the app was running.</summary>
public enum DeeplinkType
{
    Unknown,
    Install,
    Launch,
    Running,
}

/// <summary>The settings of <see cref="Deeplinks"/>. The members that begin with Editor are for developers.</summary>
public interface IDeeplinksConfig
{
    /// <summary>The host of the service that resolves links.</summary>
    string Domain { get; }

    /// <summary>The prefixes of links. The first match is used.</summary>
    IReadOnlyList<Deeplinks.Scheme> Schemes { get; }

    /// <summary>Replaces the link that has started the app, unless it is empty.</summary>
    string EditorLaunchUrl { get; }

    /// <summary>Replaces the text that an app store passes to a newly installed app, unless it is empty.</summary>
    string EditorInstallReferrer { get; }

    /// <summary>Whether every start counts as the first one after the installation.</summary>
    bool EditorForceFirstLaunch { get; }
}

public sealed record DeeplinksConfig(string Domain, IReadOnlyList<Deeplinks.Scheme> Schemes) : IDeeplinksConfig
{
    public string EditorLaunchUrl { get; init; } = "";

    public string EditorInstallReferrer { get; init; } = "";

    public bool EditorForceFirstLaunch { get; init; }

    /// <summary>Registers the recipe, unless there is one already.</summary>
    public void CreateRecipe()
    {
        if (ServiceManager.HasRecipeFor(typeof(IDeeplinksConfig)))
            return;
        ServiceManager.AddRecipe(new Func<IDeeplinksConfig>(() => this));
        Deeplinks.LogMessage("DeeplinksConfig recipe added successfully");
    }
}
