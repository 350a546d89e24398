using Orvo.UI;

namespace Tirro.Shell;

/// A router and its place in the tree of addresses: "practice/chord" is the one named "chord" below "practice".
public sealed record RouteEntry(string Route, Func<RouterComponent> Make);
