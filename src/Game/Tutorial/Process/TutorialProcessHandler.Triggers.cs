namespace VevazAzovaz.Tutorial;

public sealed partial class TutorialProcessHandler
{
    /// <summary>A start asks for the step and a finish ends it; the cases are the steps that mean more, or something else, by it.</summary>
    public void ProcessTutorialTriggerEvent(MetaEvent.TutorialTrigger e)
    {
        var (index, objects) = ((int)e.TutorialIndex, e.OptionalObjects ?? []);
        switch (index, e.StartStep)
        {
            // With these the open step itself speaks to the home screen and the makeover list.
            case (15 or 17 or 60 or 65, _):
                break;
            case (10 or 19, _):
                tutorial.OpenTutorialStepIfAny(delay: 0.6f);
                break;
            case (27 or 29 or 49 or 66 or 71 or 78 or 83 or 85 or 103, _):
                tutorial.Request(index);
                break;
            case (4000, _):
                tutorial.Request(4000, 144);
                break;
            case (79, _):
                RestartChestRun();
                break;
            case (35, _):
                PopupManager.Service.SetActiveBackgrounds(true);
                FinishOrRecord(35);
                break;
            case (40, false):
                FinishOrRecord(40);
                break;
            case (46, _):
                FinishOrRecord(45, 46);
                break;
            case (48 or 55 or 57 or 59, _):
                if (objects is [BoosterEntity booster, ..] && !Player.IsTutorialStepCompleted(index))
                    booster.BoosterCount++;
                FinishOrRecord(index, index - 1);
                break;
            case (63, _):
                tutorial.Finish(63);
                if (objects is [BoardTaskGoal goal, ..])
                    PopupManager.ShowItemTree(new(goal.ItemSet, goal.ItemLevel), false, null, null);
                break;
            case (81, _):
                if (Player.IsTutorialStepCompleted(80))
                    FinishOrRecord(81, 79);
                break;
            case (125, true):
                FinishOrRecord(124);
                Start(125, objects);
                break;
            case (125, false):
                FinishOrRecord(125);
                break;
            case (_, true):
                Start(index, objects);
                break;
            default:
                End(index, objects);
                break;
        }
    }

    private void Start(int index, List<object> objects)
    {
        if (index == 151 && Player.User.Level > 3)
            tutorial.AddComplete(151, 152);
        if (tutorial.GetTutorialStep(index) is not { } step)
            return;
        if (objects is [{ } first, ..] && !step.IsActive)
            step.Take(first);
        tutorial.Request(index);
    }

    private void End(int index, List<object> objects)
    {
        switch (index)
        {
            case 45 when Player.IsTutorialStepCompleted(45):
                tutorial.Request(46);
                break;
            case 62 when objects.Count > 0:
                tutorial.Request(63);
                break;
            case 145 when objects is [{ } infoButton, ..]:
                tutorial.GetTutorialStep(146)?.Take(infoButton);
                break;
            case 152:
                tutorial.AddComplete(151);
                break;
        }
        tutorial.Finish(index);
    }

    /// <summary>For what counts as learned also when the player found it out alone.</summary>
    private void FinishOrRecord(params ReadOnlySpan<int> steps)
    {
        foreach (var step in steps)
            tutorial.Finish(step);
        tutorial.AddComplete(steps);
    }
}
