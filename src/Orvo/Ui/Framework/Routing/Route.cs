namespace Orvo.UI;

/// The router that stands behind a segment.
public sealed record Route(string Id, RouterComponent? Router);
