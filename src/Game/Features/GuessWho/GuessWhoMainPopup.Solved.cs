namespace RibbonRoom;

// A wall is done: its chest opens, a clue turns over, and the next wall arrives, or the case is closed.
public sealed partial class GuessWhoMainPopup
{
    private const float WallTravel = 2400;

    private async Task FinishWall(GrantedRewards payment)
    {
        Hold();
        var solved = Handler.IsAllRewardsClaimed();
        // The event has moved on to the next wall already.
        var step = Handler.Step - 1;
        await _wall.BreakAllTiles();
        _hasWon = true;
        var look = new GuessWhoLook(() => PrepareNextWall(solved))
        {
            Figure = "evidence-chest",
            From = ChestIcon.Node.WorldPosition,
            Ribbon = HeaderAnimationType.Turquoise,
            Keepsakes = [.. Case.HammersOf(step), RewardEntry.Keepsake(Case.GetEvidenceSprite(step))],
        };
        ChestIcon.Node.SetActive(false);
        Release();
        await payment.ShowAndKeep(look, Life);

        Hold();
        ChestIcon.Node.SetActive(true);
        await Async.Delay(0.4f, Life);
        await Evidences.Node.GetAllInChildren<GuessWhoEvidence>().First(card => card.Step == step).ShowFound();
        if (solved)
            EndScreen.OpenScreen(Handler);
        else
            await ChangeTileGrid();
        Release();
    }

    /// <summary>Behind the show, while its chest opens.</summary>
    private void PrepareNextWall(bool isSolved)
    {
        if (isSolved || IsDestroyed)
            return;
        WallParent.DestroyChildren();
        _wall = CreateWall();
        _wall.Node.AnchoredPosition = new(0, WallTravel);
        ShowTask();
        Targets.Node.SetActive(false);
    }

    private async Task ChangeTileGrid()
    {
        await _wall.Node.MoveAnchored(Vector2.Zero, 0.7f).With(Ease.OutBack, 0.7f).Wait(Life);
        Targets.Node.SetActive(true);
        foreach (var (i, target) in Targets.Node.Children.Index())
        {
            target.SetScale(0);
            _ = AnimationLoop.Named("PopIn").StartAnim(target).Delay(i * 0.1f);
        }
        await Async.Delay(0.1f * Targets.Node.ChildCount + 0.2f, Life);
    }
}
