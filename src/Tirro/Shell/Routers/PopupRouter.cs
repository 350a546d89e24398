using Orvo.Templating;

namespace Tirro.Shell;

/// <summary>Shows a template as a popup above the current page: "popup/all?template=popup.xml&amp;frame=Default". Other
/// parameters fill in values that the template declares, and no others, since links may come from anywhere.</summary>
public sealed class PopupRouter : RouterComponent
{
    /// <summary>Raised with the URL of each popup that is shown.</summary>
    public SceneEvent<string> OnDispatch { get; } = new();

    /// <summary>Like <see cref="OnDispatch"/>, with the parsed URL.</summary>
    public EngineEventWithUrl OnDispatchUrl { get; } = new();

    public override string Canonicalize(string uri) => uri;

    /// <summary>Shows the popup without a navigation, so that the current page stays open.</summary>
    public override Promise Route(string uri, string? path) => Dispatch(uri, path ?? uri);

    public override Promise Dispatch(string uri, string file) => Promise.Resolved().Then(() =>
    {
        var parameters = RouterSingleton.GetUrlParameters(uri)
            .Where(static pair => !pair.Name.StartsWith(Template.XPathPrefix, StringComparison.Ordinal))
            .ToDictionary(static pair => pair.Name, static pair => pair.Value);
        if (TemplatePath.Accept(parameters.GetValueOrDefault("template")) is not { } template)
            throw new ArgumentException("No template found");
        Log.Message($"Dispatch {uri} {file}");
        PopupManagerHelper.Service.Then(popups =>
        {
            popups.ShowModalTemplatePlain(template, parameters, parameters.GetValueOrDefault("frame"));
            OnDispatch.Raise(file);
            OnDispatchUrl.Raise(Url.Parse(file));
        });
    });
}
