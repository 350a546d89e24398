/*
 * Tells whether a list's cards run across or down.
 */
namespace Tirro.Browser;

public enum ContentLayout
{
    Horizontal = 1,
    Vertical = 2,
}
