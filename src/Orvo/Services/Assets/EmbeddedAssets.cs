namespace Orvo.Remoting.Storage;

/// <summary>Whether content that is packed with the app is used before or after a download.</summary>
public enum EmbeddedAssetPriority
{
    /// <summary>Instead of a download.</summary>
    Override,

    /// <summary>When the download has failed.</summary>
    Fallback,
}

/// <summary>A text that is packed with the app, with its path as the id. The function reads it when it is
/// needed.</summary>
public sealed record EmbeddedTextAsset(string id, Func<string>? asset);

/// <summary>A picture that is packed with the app, with its path as the id.</summary>
public sealed record EmbeddedImageAsset(string id, Sprite? asset);
