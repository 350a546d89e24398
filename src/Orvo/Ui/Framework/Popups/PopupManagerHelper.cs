using Modules.Init;
using Orvo.Templating;
using Orvo.UI.Visual;

namespace Orvo.UI;

/// <summary>Creates popups from templates, and enqueues them.</summary>
public sealed class PopupManagerHelper : SingletonServiceBehaviour<PopupManagerHelper>
{
    private const string StandardTemplate = "popup.xml";
    private const string StandardFrame = "Default";

    private static readonly string[] ButtonNames = ["MainButton", "SecondaryButton", "TertiaryButton"];

    /// <summary>The answers of the buttons in the template, in their order.</summary>
    private static readonly string[] ButtonResults = ["button", "button_2", "button_3"];

    /// <summary>A frame into which popups can be put. Without a template, they are shown without a frame.</summary>
    public sealed record FrameInfo(string Name, Func<SceneObject>? Template);

    public IReadOnlyList<FrameInfo> Frames { get; init; } = [];

    /// <summary>The function that creates a popup in the app's style, with a message and buttons. The buttons resolve
    /// the answer.</summary>
    public required MessageBuilder BuildMessage { get; init; }

    public delegate SceneObject MessageBuilder(
        string title, string body, Promise<ModalResult> answer, IReadOnlyList<string> buttons);

    /// <summary>Raised with the name of the popup and its answer.</summary>
    public EngineEventWithStringPair OnDismiss { get; } = new();

    /// <summary>Registers the service. Called before the first scene is loaded.</summary>
    public static void Initialize() => ServiceManager.AddRecipe(Recipe);

    public static async Task<PopupManagerHelper> Recipe()
    {
        await ServiceManager.DependOn<PopupManager>(typeof(PopupManagerHelper));
        return await InternalReadyPromiseForServiceManager;
    }

    /// <summary>Shows a title, a message and up to three buttons. The main one always answers "ok" with the index -1,
    /// whatever its label.</summary>
    public Promise<ModalResult> ShowDefaultTemplatePopup(string title, string message, IReadOnlyList<string> buttons)
    {
        Dictionary<string, string> parameters = new() { ["Title"] = title, ["Body"] = message };
        for (var i = 0; i < Math.Min(ButtonNames.Length, buttons.Count); i++)
        {
            parameters[ButtonNames[i] + "Active"] = "True";
            parameters[ButtonNames[i]] = buttons[i];
        }

        var values = parameters.ToLookup(static p => p.Key, static p => p.Value);
        return ShowModalTemplateDeviceSpecific(StandardTemplate, values, StandardFrame).Then(ResultOf).Then(result =>
        {
            var index = Array.IndexOf(ButtonResults, result);
            return index >= 0 && index < buttons.Count ? new ModalResult(index, buttons[index]) : new(-1, result);
        });
    }

    /// <summary>Shows a popup from exactly this template.</summary>
    public Promise<SceneObject> ShowModalTemplatePlain(
        string path, IReadOnlyDictionary<string, string>? parameters = null, string? frameName = null)
    {
        var popup = TemplateHelper.Service.Then(templates => templates.LoadTemplate(path, parameters))
            .Then(instance => WrapIntoFrame(instance, frameName));
        Enqueue(popup, path, static result => Log.Message(result));
        return popup;
    }

    /// <summary>Shows a popup from the template's variant for this kind of device.</summary>
    public Promise<SceneObject> ShowModalTemplateDeviceSpecific(
        string path, ILookup<string, string>? parameters = null, string? frameName = null)
    {
        var popup = TemplateHelper.Service.Then(templates => templates.LoadTemplateDeviceSpecific(path, parameters))
            .Then(instance => WrapIntoFrame(instance, frameName));
        Enqueue(popup, path, static _ => { });
        return popup;
    }

    /// <summary>Shows a popup from a template whose text is still loading.</summary>
    public Promise<ModalResult> ShowTemplate(
        string templateId, Promise<string> xml, IReadOnlyDictionary<string, string>? parameters = null,
        string? frameName = null)
    {
        var values = parameters?.ToLookup(static p => p.Key, static p => p.Value);
        var popup = xml.Then(text => Template.HydrateFrom(text, null, values))
            .Then(instance => WrapIntoFrame(instance, frameName));
        var answer = popup.Then(ResultOf).Then(static result => new ModalResult(-1, result));
        answer.Then(result => OnDismiss.Raise($"{result.index}, {result.buttonTitle}", templateId));
        PopupManager.Service.Then(queue => queue.Enqueue(popup, answer.Then(static _ => { })));
        return answer;
    }

    /// <summary>Shows a message in the app's own style, without a template.</summary>
    public Promise<ModalResult> ShowDefaultPopup(string title, string body, IReadOnlyList<string>? buttons = null)
    {
        var (popup, answer) = InstantiateDefaultPopup(title, body, buttons);
        PopupManager.Service.Then(queue => queue.Enqueue(popup, answer.Then(static _ => { })));
        answer.Then(result => OnDismiss.Raise($"{result.index}, {result.buttonTitle}", "default:" + title));
        return answer;
    }

    /// <summary>Creates a popup that the caller enqueues later.</summary>
    public (Promise<SceneObject> Popup, Promise<ModalResult> Answer) InstantiateDefaultPopup(
        string title, string body, IReadOnlyList<string>? buttons = null)
    {
        Promise<ModalResult> answer = new();
        return (Promise<SceneObject>.Resolved(BuildMessage(title, body, answer, buttons ?? [])), answer);
    }

    /// <summary>Puts the popup into a frame. Only the frame is animated, so the popup inside is visible from the
    /// start.</summary>
    public SceneObject WrapIntoFrame(SceneObject popup, string? frameName)
    {
        if (Frames.FirstOrDefault(f => f.Name == frameName)?.Template is not { } template)
            return popup;
        var frame = template();
        frame.Active = false;
        popup.SetParent(frame.GetBelow<ContentFrame>(withInactive: true)?.ContentRoot ?? frame);
        popup.Active = true;
        var animator = popup.Get<SimpleAnimator>()
            ?? throw new InvalidOperationException($"{popup.Name} has no animator for its frame.");
        animator.AppearImmediate();
        return frame;
    }

    /// <summary>Shows a spinner in place of a popup. Other popups wait until the result is passed to
    /// <see cref="DismissLoader"/>.</summary>
    public static Promise<SceneObject> ShowLoader()
    {
        Promise<SceneObject> handle = new();
        PopupManager.Service.Then(queue => queue.Enqueue(handle, new Promise()));
        return handle;
    }

    public static void DismissLoader(Promise<SceneObject> handle) =>
        handle.TryReject(new PopupManager.CancelException());

    /// <summary>Returns the popup's answer. It is rejected if the popup has nothing with which it can be
    /// closed.</summary>
    private static Promise<string> ResultOf(SceneObject popup) =>
        popup.GetBelow<IDismissible>(withInactive: true)?.Dismissed
        ?? Promise<string>.Rejected(new InvalidOperationException($"{popup.Name} can't be dismissed."));

    private void Enqueue(Promise<SceneObject> popup, string id, Action<string> onDismissed)
    {
        var dismissed = popup.Then(ResultOf);
        dismissed.Then(result => OnDismiss.Raise(result, id));
        PopupManager.Service.Then(queue => queue.Enqueue(popup, dismissed.Then(onDismissed)));
    }
}
