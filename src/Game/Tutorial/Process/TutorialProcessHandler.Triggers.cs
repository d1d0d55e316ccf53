/*
 * Turns the start and finish events of tutorial steps into calls on the tutorial.
 * ProcessTutorialTriggerEvent tries the steps with special handling first, and passes all others
 * to Start or End depending on the event's StartStep flag. Start gives the step its target and
 * requests it, while End prepares or requests a follow-up step and then finishes the current one.
 * FinishOrRecord serves the special cases that also add their steps as complete.
 */
using static RibbonRoom.TutorialIndex;

namespace RibbonRoom;

public sealed partial class TutorialProcessHandler
{
    /// <summary>A start asks for the step and a finish ends it; the cases are the steps that mean more, or something else, by it.</summary>
    public void ProcessTutorialTriggerEvent(MetaEvent.TutorialTrigger e)
    {
        var (index, objects) = (e.TutorialIndex, e.OptionalObjects ?? []);
        // Cases are tested from top to bottom, so a step named above the last two never reaches
        // Start or End. A discard in second place means that start and finish events are treated
        // alike.
        switch (index, e.StartStep)
        {
            // With these the open step itself speaks to the home screen and the makeover list.
            case (WelcomeHome or FirstMakeover or NewCharacterSpeaks or CharacterLovesRoom, _):
                break;
            case (ReadCard or BackToBoard, _):
                tutorial.OpenTutorialStepIfAny(delay: 0.6f);
                break;
            case (
                TwoGoals
                    or TakeFirstBox
                    or BathroomBox
                    or GardenBox
                    or CoffeeBox
                    or TakeChest
                    or SewingBox
                    or SnackBox
                    or MergeTokens,
                _
            ):
                tutorial.Request(index);
                break;
            case (LaterBox, _):
                tutorial.Request(LaterBox, OpenBagForArchive);
                break;
            case (SelectChest, _):
                RestartChestRun();
                break;
            case (FreeRefill, _):
                PopupManager.Service.SetActiveBackgrounds(true);
                FinishOrRecord(FreeRefill);
                break;
            case (PopBubble, _):
                FinishOrRecord(Bubble, PopBubble);
                break;
            // The completion check must come before FinishOrRecord, which adds this step as
            // complete. The subtraction relies on the enum order: the step recorded along with
            // each of these must have the number directly before it.
            case (UseScissors or UseWand or UseCharger or UseDart, _):
                if (objects is [BoosterEntity booster, ..] && !Player.IsTutorialStepCompleted(index))
                    booster.BoosterCount++;
                FinishOrRecord(index, index - 1);
                break;
            // Without a goal among the objects, the step is finished but no item tree opens.
            case (GoalChain, _):
                tutorial.Finish(GoalChain);
                if (objects is [BoardTaskGoal goal, ..])
                    ItemTreePopup.Open(new(goal.ItemSet, goal.ItemLevel));
                break;
            // Ignored until UnlockChest is completed.
            case (SkipChest, _):
                if (Player.IsTutorialStepCompleted(UnlockChest))
                    FinishOrRecord(SkipChest, SelectChest);
                break;
            case (_, true):
                Start(index, objects);
                break;
            default:
                End(index, objects);
                break;
        }
    }

    private void Start(TutorialIndex index, List<object> objects)
    {
        if (index == ShopButton && Player.User.Level > 3)
            tutorial.AddComplete(ShopButton, FreeSupply);
        if (tutorial.GetTutorialStep(index) is not { } step)
            return;
        // The target is handed over before the request, and only while the step is inactive, so an
        // active step keeps the target it has.
        if (objects is [{ } first, ..] && !step.IsActive)
            step.Take(first);
        tutorial.Request(index);
    }

    private void End(TutorialIndex index, List<object> objects)
    {
        // These cases run before Finish, so the Bubble check sees the state from before this
        // event: PopBubble is requested only if Bubble was already completed.
        switch (index)
        {
            case Bubble when Player.IsTutorialStepCompleted(Bubble):
                tutorial.Request(PopBubble);
                break;
            case SecondSpawner when objects.Count > 0:
                tutorial.Request(GoalChain);
                break;
            // Only hands the button to the ArchiveInfo step, without requesting that step.
            case ArchiveTab when objects is [{ } infoButton, ..]:
                tutorial.GetTutorialStep(ArchiveInfo)?.Take(infoButton);
                break;
            // Finishing FreeSupply also settles ShopButton, so the player need not be led to the
            // shop again.
            case FreeSupply:
                tutorial.AddComplete(ShopButton);
                break;
        }
        tutorial.Finish(index);
        // Adds such a step as complete on the finish event itself, without checking that it was
        // active.
        if (tutorial.GetTutorialStep(index) is { IsLearnedAlone: true } step)
            step.AddComplete();
    }

    /// <summary>For what counts as learned also when the player found it out alone.</summary>
    private void FinishOrRecord(params ReadOnlySpan<TutorialIndex> steps)
    {
        // Every step is finished before any is added as complete.
        foreach (var step in steps)
            tutorial.Finish(step);
        tutorial.AddComplete(steps);
    }
}
