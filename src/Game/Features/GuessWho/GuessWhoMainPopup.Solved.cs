/*
 * PlayWallCompletion drives the sequence and hands PrepareNextWall to the reward show as a
 * callback, so _wall is replaced while the show is still running. PlayNextWallEntrance then brings
 * that new wall down from WallEntranceDistance above its place. Input is blocked in every step but
 * the show, which needs the player's tap.
 */
namespace RibbonRoom;

// Shows a completed wall: its chest opens, a clue turns over, and then the next wall or the end screen appears.
public sealed partial class GuessWhoMainPopup
{
    private const float WallEntranceDistance = 2400;

    private async Task PlayWallCompletion(GrantedRewards payment)
    {
        BlockInput();
        var solved = Handler.AreAllRewardsClaimed();
        // The saved event is already at the next wall.
        var step = Handler.Step - 1;
        await _wall.BreakAllTiles();
        _hasCompletedWall = true;
        var look = new GuessWhoRewardsShowOptions(() => PrepareNextWall(solved))
        {
            ChestFigureName = "evidence-chest",
            ChestStartPosition = ChestIcon.Node.WorldPosition,
            RibbonColor = RibbonColor.Turquoise,
            DisplayOnlyRewards =
            [
                .. GuessWhoHandler.GetRewardHammers(step),
                RewardEntry.CreateDisplayOnly(GuessWhoHandler.GetEvidenceSprite(step)),
            ],
        };
        // The show starts its own chest at this icon's position, so the icon is hidden until the
        // show ends.
        ChestIcon.Node.SetActive(false);
        UnblockInput();
        await payment.ShowAndQueueForFlight(look, DestroyToken);

        BlockInput();
        ChestIcon.Node.SetActive(true);
        await Async.Delay(0.4f, DestroyToken);
        // The row must hold a card with this number, because First throws if there is none.
        await EvidenceRow.Node.GetComponentsInChildren<GuessWhoEvidenceCard>().First(card => card.WallNumber == step).PlayEvidenceFound();
        if (solved)
            EndScreen.OpenScreen(Handler);
        else
            await PlayNextWallEntrance();
        UnblockInput();
    }

    /// <summary>Creates the next wall behind the reward show, while the chest opens.</summary>
    private void PrepareNextWall(bool isSolved)
    {
        // The callback can come after the popup is destroyed, when there is no place left for a
        // wall.
        if (isSolved || IsDestroyed)
            return;
        WallParent.DestroyChildren();
        _wall = CreateWall();
        _wall.Node.AnchoredPosition = new(0, WallEntranceDistance);
        UpdateSearchedItems();
        // The refilled row stays hidden until the wall has arrived.
        SearchedItemRow.Node.SetActive(false);
    }

    private async Task PlayNextWallEntrance()
    {
        await _wall.Node.MoveAnchored(Vector2.Zero, 0.7f).SetEase(Ease.OutBack, 0.7f).WaitForEnd(DestroyToken);
        SearchedItemRow.Node.SetActive(true);
        foreach (var (i, target) in SearchedItemRow.Node.Children.Index())
        {
            target.SetScale(0);
            _ = AnimationLoop.Named("PopIn").StartAnimation(target).SetDelay(i * 0.1f);
        }
        // The animations are not awaited. With 5 items the last one starts after 0.4 s, and this
        // waits 0.7 s.
        await Async.Delay(0.1f * SearchedItemRow.Node.ChildCount + 0.2f, DestroyToken);
    }
}
