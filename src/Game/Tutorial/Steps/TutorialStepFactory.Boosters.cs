/*
 * Builds the tutorial steps for four boosters, where one booster takes two steps: press its
 * button, then choose a target on the board. CreateBoosterStep maps a step id to one of two local
 * helpers, which hold the settings common to that kind of step. The two steps refer to each other:
 * the button step names the target step in NextSteps, and the target step names the button step in
 * StepsToCompleteWithThis.
 */
using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

public static partial class TutorialStepFactory
{
    private static TutorialStepBase? CreateBoosterStep(TutorialStepId stepId)
    {
        return stepId switch
        {
            Scissors => CreateButtonStep(BoosterType.Axe, useStep: UseScissors),
            UseScissors => CreateTargetStep(BoosterType.Axe, buttonStep: Scissors, BoosterTargetTutorialStep.ChooseItemToSplit),
            Wand => CreateButtonStep(BoosterType.Wand, useStep: UseWand),
            UseWand => CreateTargetStep(BoosterType.Wand, buttonStep: Wand, Enumerable.FirstOrDefault),
            Charger => CreateButtonStep(BoosterType.Charger, useStep: UseCharger),
            UseCharger => CreateTargetStep(BoosterType.Charger, buttonStep: Charger, BoosterTargetTutorialStep.ChooseSpawnerToCharge),
            Dart => CreateButtonStep(BoosterType.Dart, useStep: UseDart),
            UseDart => CreateTargetStep(BoosterType.Dart, buttonStep: Dart, Enumerable.FirstOrDefault),
            _ => null,
        };

        static BoosterButtonTutorialStep CreateButtonStep(BoosterType type, TutorialStepId useStep) =>
            new(type)
            {
                PausesGame = false,
                SavesCompletion = false,
                NextSteps = [useStep],
            };

        // The choose function may return null. For the wand and the dart it is FirstOrDefault, so
        // the first candidate is taken and an empty list gives null.
        static BoosterTargetTutorialStep CreateTargetStep(
            BoosterType type,
            TutorialStepId buttonStep,
            Func<List<ItemController>, ItemController?> choose
        ) =>
            new(type, choose)
            {
                CanCompleteWithoutBeingShown = true,
                StepsToCompleteWithThis = [buttonStep],
                SpawnerHints = SpawnerHintsDuringStep.NotStarted,
            };
    }
}
