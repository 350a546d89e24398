namespace Orvo.Remoting.Config;

/// <summary>A key of the remote configuration, and its default value.</summary>
/// <param name="developmentKey">A key for developers, which has no effect.</param>
/// <param name="useDevelopmentKey">Whether to use that key, which has no effect either.</param>
public record struct RemoteConfigInspectorOption(
    string? key, string? localValue, string? developmentKey, bool useDevelopmentKey)
{
    public readonly string? Key => key;

    public readonly string? LocalValue => localValue;

    public static implicit operator RemoteConfigInspectorOption(string? key) => new(key, null, key, false);

    public static implicit operator string?(RemoteConfigInspectorOption option) => option.key;

    /// <summary>Replaces the default value by the remote one, if there is one.</summary>
    public void ApplyValues(IRemoteConfig remoteConfig)
    {
        if (string.IsNullOrEmpty(key))
            return;
        switch (remoteConfig.GetSource(key))
        {
            case ValueSource.None or ValueSource.Default:
                return;
            case ValueSource.Remote:
                if (remoteConfig.GetString(key) is not { Length: > 0 } value)
                    return;
                Log.Message($"[RemoteConfig] Applying {key}:{value} from remote");
                localValue = value;
                return;
            case var source:
                throw new ArgumentOutOfRangeException(nameof(remoteConfig), $"{key} has the unknown source {source}.");
        }
    }
}
