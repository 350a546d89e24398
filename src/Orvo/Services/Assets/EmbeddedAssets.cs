namespace Orvo.Remoting.Storage;

/// <summary>When content that is packed with the application answers.</summary>
public enum EmbeddedAssetPriority
{
    /// <summary>Instead of a download.</summary>
    Override,

    /// <summary>When the download has failed.</summary>
    Fallback,
}

/// <summary>Read when it is wanted, for that is rare.</summary>
public sealed record EmbeddedTextAsset(string id, Func<string>? asset);

public sealed record EmbeddedImageAsset(string id, Sprite? asset);
