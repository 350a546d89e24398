using Tirro.Model;

namespace Tirro.EarTraining;

internal static class EarMemory
{
    /// The learner after this answer.
    public static EarTrainingProgress With(this EarTrainingProgress learner, Flashcard<EarTrainingChallenge> card) =>
        learner with
        {
            Flashcards = learner.Flashcards.Assoc(card.ID, new()
            {
                ID = card.ID, Repetitions = card.Repetitions, Views = card.Views, Completed = card.Completed,
            }),
        };
}
