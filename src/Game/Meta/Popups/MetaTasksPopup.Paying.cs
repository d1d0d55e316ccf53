/*
 * Handles a tap on the button that pays for the task. On the board it sets the stage's trigger and
 * goes home; with too few coins it swaps the popup for the one about earning them; otherwise Pay
 * flies the coins, collapses the button, ticks the task, closes the popup and enters the task.
 */
namespace RibbonRoom;

// The coins that fly here are only a picture of the price: it is spent when the task is recorded.
public sealed partial class MetaTasksPopup
{
    private const int MostFlyingCoins = 8;
    private const float CoinInterval = 0.05f,
        CollapseSeconds = 0.18f,
        TickPopSeconds = 0.3f;

    public Node CoinImage = null!;

    public void TaskDoneButtonClick()
    {
        var scene = SceneController.Instance!;
        var stage = scene.MetaContextService!.HomeUIController.CharacterStageController;
        if (CurrentGame.IsBoardShown)
        {
            stage.SetMetaTaskDoneTrigger("board");
            scene.ScreenNavigator.GoHome(forTask: true);
        }
        else if (_coins < _task.CoinAmount)
        {
            Close();
            EarnCoinsPopup.Open(isInsufficientCoin: true);
        }
        else
        {
            stage.SetMetaTaskDoneTrigger("meta");
            // Set before Pay starts, because the flying coins take the price off the counter.
            stage.HasPriceLeftCounter = true;
            Pay(scene.MetaContextService.MetaCoinBackground).Forget();
        }
    }

    private async Task Pay(Node counter)
    {
        // A price of 3 sends 3 coins, 500 sends 8 and 0 still sends 1.
        var count = Math.Clamp(_task.CoinAmount, 1, MostFlyingCoins);
        TutorialController.Instance.Finish(TutorialIndex.FirstMakeover);
        TutorialController.Instance.AddComplete(TutorialIndex.FirstMakeover);
        using var hold = ScreenInput.Hold();
        // The flights run side by side, and the button shrinks after the last has landed.
        await Task.WhenAll(
            RewardPiece
                .Split(_task.CoinAmount, count, interval: CoinInterval)
                .Select(coin =>
                    Views.Create<MetaAnimatedCollectableController>("MetaTaskCoin", Node).Fly(coin, counter.WorldPosition, CoinImage)
                )
                .ToList()
        );

        await TaskDoneButton.Node.ScaleTo(0, CollapseSeconds).With(Ease.InBack).Wait(Life);
        ShowTick();
        // This is 0.45 s: the tick grows for 0.3 s and rests for 0.15 s.
        await Async.Delay(TickPopSeconds * 1.5f, Life);
        Close(isSilent: true);
        CurrentGame.Home?.EnterTask(_task);
    }

    private void ShowTick()
    {
        DoneTick.SetActive(true);
        DoneTick.SetScale(0);
        DoneTick.ScaleTo(1, TickPopSeconds).With(Ease.OutBack);
        SoundRaiser.Raise(SoundController.Sounds.MetaTaskTick);
    }
}
