namespace Orvo.Remoting.Storage;

/// <summary>Whether content that is packed with the app is used before or after a download.</summary>
public enum EmbeddedAssetPriority
{
    /// <summary>Instead of a download.</summary>
    Override,

    /// <summary>When the download has failed.</summary>
    Fallback,
}

/// <summary>An embedded text, which is read only when it is needed.</summary>
public sealed record EmbeddedTextAsset(string id, Func<string>? asset);

/// <summary>An embedded picture.</summary>
public sealed record EmbeddedImageAsset(string id, Sprite? asset);
