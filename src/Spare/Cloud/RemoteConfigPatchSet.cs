/*
 * Turns patch texts into one observable JSON object. Init waits for the configuration service and
 * its first fetch, calls Update, and then attaches it to later changes. Update writes the texts to
 * _patchSetSource, from which _patchSet derives the merged object behind Value and OnValueChanged.
 */
using Modules.Init;
using Orvo.Core.Extensions;
using Orvo.Remoting;
using Tamsil.Collections;

namespace Tamsil.Firebase;

using Orvo.Core;

/// <summary>Combines configuration values to one JSON object: those whose keys have the same prefix are applied in the
/// order of their keys, then a local patch.</summary>
public sealed class RemoteConfigPatchSet : DynamicDisposable, IObservable<JsonNode>
{
    private readonly string _prefix;
    private readonly Observable<SequenceValue<string[]>> _patchSetSource = new(SequenceValue.From<string[]>([]));
    private readonly IObservable<JsonNode> _patchSet;
    private IRemoteConfig? _remoteConfig;

    public RemoteConfigPatchSet(string prefix)
    {
        _prefix = prefix;
        // Valid JSON that isn't an object, such as a list or a number, is skipped, and without
        // patches the result is an empty object.
        _patchSet = _patchSetSource.Cursor(static patches => patches.Collection.Select(Parse)
            .Where(static patch => patch.Kind == JsonKind.Object)
            .Aggregate(JsonNode.Object(), static (document, patch) => document.Merge(patch)));
        Init().LogErrors();
    }

    public JsonNode Value => _patchSet.Value;

    public Action<JsonNode>? OnValueChanged
    {
        get => _patchSet.OnValueChanged;
        set => _patchSet.OnValueChanged = value;
    }

    /// <summary>The local patch, which is used from the next update on.</summary>
    public string LocalPatch { get; set; } = "";

    /// <summary>Reads all patches again.</summary>
    public void Update()
    {
        // Until Init has the service, a call does nothing, but Init's own Update picks up a
        // LocalPatch set by then.
        if (_remoteConfig is not { } config)
            return;
        // Ordinal order compares character by character, so a key ending in "10" is applied before
        // one ending in "2".
        var patches = config.GetKeysByPrefix(_prefix).Order(StringComparer.Ordinal).Select(config.GetString)
            .Append(LocalPatch).Where(static patch => !string.IsNullOrWhiteSpace(patch));
        _patchSetSource.Value = SequenceValue.From<string[]>([.. patches]);
    }

    private static JsonNode Parse(string text)
    {
        try
        {
            return JsonNode.Parse(text);
        }
        catch (FormatException)
        {
            // Stands in for malformed text, so that one bad patch doesn't stop the others from
            // being merged.
            return JsonNode.Missing;
        }
    }

    private async Task Init()
    {
        _remoteConfig = await ServiceManager.Get<IRemoteConfig>();
        await _remoteConfig.InitialFetch;
        Update();
        _remoteConfig.OnConfigChanged += Update;
        OnDispose(() =>
        {
            OnValueChanged = null;
            _remoteConfig.OnConfigChanged -= Update;
        });
    }
}
