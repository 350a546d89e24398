/*
 * Selects the learn page's tab; Learn, being zero, is the default.
 */
namespace Tirro.Model;

public enum LearnPageState
{
    Learn,
    Courses,
}
