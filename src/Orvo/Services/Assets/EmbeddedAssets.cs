namespace Orvo.Remoting.Storage;

/// When content that is packed with the application answers.
public enum EmbeddedAssetPriority
{
    /// Instead of a download.
    Override,

    /// When the download has failed.
    Fallback,
}

public sealed record EmbeddedTextAsset(string id, string? asset);

public sealed record EmbeddedImageAsset(string id, Sprite? asset);
