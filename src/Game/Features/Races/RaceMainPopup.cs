namespace RibbonRoom;

/// <summary>
/// The track of a sprint. It opens as the player last saw it; then everybody moves to where they are by now, and a chest that was reached
/// is opened.
/// </summary>
public abstract class RaceMainPopup : RecurringEventStage
{
    public Button PlayButton = null!;
    public Label PlayText = null!;

    /// <summary>The coins that it takes to the goal.</summary>
    public Label NeedPointText = null!;

    /// <summary>From gold to bronze.</summary>
    public List<RaceChest> Chests = [];

    private InputBlock? _hold;

    /// <summary>What the lessons speak of.</summary>
    protected abstract Node Track { get; }

    protected RaceHandler Racing => (RaceHandler)Handler;

    protected RaceContent Timing => Racing.Content;

    protected RaceViewInfo Info { get; private set; } = null!;

    protected override Node? TargetOf(TutorialIndex step) =>
        step switch
        {
            TutorialIndex.FeaturePurpose => Track,
            TutorialIndex.FeaturePlayButton => PlayButton.Node,
            _ => base.TargetOf(step),
        };

    protected override void ShowForm()
    {
        if (Racing.Race == null)
            Racing.OnTutorialStart();
        var race = Racing.Race!;
        race.ArrangeSavedRanks();
        Info = new(race, Handler.CurrentRewardData!.NeededPoint);
        ShowSprint(Math.Clamp(Handler.Step, 1, Handler.Rewards.Count));
        NeedPointText.Text = $"{Handler.CurrentRewardData.NeededPoint}";
        foreach (var (i, chest) in Chests.Index())
            chest.Initialize(
                Racing.GetRewardByRank(i + 1),
                Info.Racers.Any(pin => pin.InitialPlatformIndex == RaceViewInfo.GoldenRewardIndex - i)
            );
        PlaceRacers();
        var isFirst = Racing.FirstMainPopupOfSprint;
        if (Handler.IsStarted)
            Racing.OnMainPopupOpened();
        PlayText.Text = Localizer.Text(
            IsRecurringEventAutoPopupWaiting() || !Handler.IsActive && Handler.IsStarted ? "key_ok" : "key_play"
        );
        Run(isFirst).Forget();
    }

    protected abstract void ShowSprint(int number);

    protected abstract void PlaceRacers();

    /// <summary>Everybody moves to where they are now. Ends when the last has arrived.</summary>
    protected abstract Task MoveRacers();

    /// <summary>Who looks on sees the race to its end.</summary>
    protected override bool ClosesWithEvent(FeatureEndType featureEndType) => !Info.HasAnimation && base.ClosesWithEvent(featureEndType);

    protected override void DefaultOnPlayButton()
    {
        if (Handler.EventState == EventState.Finished)
            ClosePopupClick();
        else
            base.DefaultOnPlayButton();
    }

    protected override void ActiveClose()
    {
        if (!Handler.IsActive)
            Racing.SetLastShown();
        base.ActiveClose();
    }

    private async Task Run(bool isFirst)
    {
        var isChestDue = Racing.IsChestDue;
        if (isChestDue)
            ScreenInput.Hold(ref _hold, this);
        else
            Racing.Race!.SetLastSeenProgress();
        await Async.Delay(Timing.InitialDelay, Life);
        if (isFirst && !isChestDue && Handler.IsActive)
            Chests[0].OnClicked();
        if (Info.HasAnimation)
        {
            await MoveRacers();
            await Async.Delay(Timing.AfterJumpAnimationsDelay, Life);
        }
        if (isChestDue)
            await OpenChest();
    }

    /// <summary>The chest is the player's as soon as it is shown. It leaves the popup with her.</summary>
    private async Task OpenChest()
    {
        var rank = Info.Racers[0].Rank;
        var payment = Racing.UpdateEntityOnChestClaimed();
        _hold?.Dispose();
        await payment.ShowAndKeep(
            new()
            {
                Figure = Racing.Content.Chest,
                Skin = rank switch
                {
                    1 => "gold",
                    2 => "silver",
                    _ => "bronze",
                },
                Title = $"{Handler.GetRecurringEventTableName()}/key_rewards_screen_rank_{rank}",
            },
            Life
        );
        var goesHome = Handler.EventState == EventState.Finished && CurrentGame.IsBoardShown;
        var racing = Racing;
        Handler.Offer(SpecialOfferTriggerType.MainPopupClose);
        Close();
        GrantedRewards.FlyKept(() =>
        {
            racing.AnnounceNextSprint();
            // The farewell waits at home.
            if (goesHome)
                SceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        });
    }
}
