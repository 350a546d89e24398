namespace Orvo.Remoting.Storage;

/// When content that is packed with the application answers.
public enum EmbeddedAssetPriority
{
    /// Instead of a download.
    Override,

    /// When the download has failed.
    Fallback,
}

/// Read when it is wanted, for that is rare.
public sealed record EmbeddedTextAsset(string id, Func<string>? asset);

public sealed record EmbeddedImageAsset(string id, Sprite? asset);
