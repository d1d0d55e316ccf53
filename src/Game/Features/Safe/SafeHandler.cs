namespace RibbonRoom;

/// <summary>Fills the safe, and ends the offer of a full one. The rules of the record itself are in <see cref="PiggyBankEntity"/>.</summary>
public sealed class SafeHandler
    : FeatureHandlerBase,
        IFeatureIconHandler,
        IPopupHandler,
        IMissingGemsHandler,
        IEventReceiver<TaskEvent.TaskServed>
{
    public SafeHandler() => ID = FeatureIDs.Safe;

    public static SafeHandler? Current => CurrentGame.Features?.GetHandler<SafeHandler>();

    public static PiggyBankEntity Record => CurrentGame.Player!.User.PiggyBankEntity;

    public static SafeData Data => SafeFeature.Config.Value.SafeData;

    /// <summary>The package that opens a safe of the present size.</summary>
    public static SafeGemOffer? Package
    {
        get
        {
            var packages = IAPController.GetIAPConfig().GetSafePackages();
            return packages.ElementAtOrDefault(Math.Min(Record.PiggyBankMainLevel, packages.Count - 1));
        }
    }

    /// <summary>A full safe stays on offer for a day from its first showing. Otherwise it waits for as long as it takes.</summary>
    public bool HasCountdown { get; private set; }

    /// <summary>The level is asked only of who has not met it.</summary>
    public override bool IsActive =>
        IsInitialized && IAPController.TakesPayments && (CurrentGame.PlayerLevel >= Data.NecessaryLevel || Record.SeenPiggyBankInfoPopupBefore);

    /// <summary>Money on its way is never lost to the clock. Until the store has answered, nobody knows whether there is any.</summary>
    private static bool MayBePaidFor =>
        IAPController.Instance is not { } store
        || !store.IsIAPLibraryInitialized()
        || (Package is { } package && store.IsPurchaseUnderWay(package.GetPlatformBasedPackageID()));

    public override void Initialize()
    {
        HasCountdown = SafeFeature.Version.Value != 0;
        IsInitialized = Data is { GemRewardConsecutive.Count: > 0, MinMaxGems.Count: > 0 };
        if (!IsInitialized)
            return;
        // Full without an offer: its popup has to begin one.
        if (HasCountdown && !Record.IsFullCountdownStarted() && Record.IsFull(Data))
            Record.ShowPiggyOnStart = true;
        SetReadyForInitialize = true;
    }

    /// <summary>A player who already knows the safe needs no lesson on it.</summary>
    public override void OnInitializeBoard()
    {
        // A new player's record is not the game's until her first board stands.
        if (CurrentGame.Player != null && Record.SeenPiggyBankInfoPopupBefore && Lessons.IsPending(TutorialIndex.SafeInfo))
            Lessons.Skip(TutorialIndex.SafeInfo);
    }

    public override void Process()
    {
        if (!IsActive)
            return;
        if (HasCountdown && Record.IsFullCountdownStarted() && Record.GetRemainingOfferTime() < 1 && !MayBePaidFor)
            ResetSafe();
    }

    public string? GetIconView(FeatureIconPosition place) => place == FeatureIconPosition.HomeRight && IsActive ? "SafeIcon" : null;

    /// <summary>When the player first meets the safe, when it can be opened, and when it is full.</summary>
    public PopupRequest? GetPopup() =>
        IsActive && (!Record.SeenPiggyBankInfoPopupBefore || Record.ShowPiggyOnStart)
            ? PopupRequest.For<SafePopup>(PopupPriority.Offer, popup => popup.Initialize()) with
            {
                Order = 3,
            }
            : null;

    /// <summary>The customers of an event's board save up for nothing.</summary>
    public void OnEvent(TaskEvent.TaskServed e)
    {
        if (IsActive && CurrentGame.ShownBoard is not { IsEventBoard: true })
            Record.AddGems(Data, Data.GetConsecutiveReward(Record.PiggyBankLastTaskId), HasCountdown);
    }

    /// <summary>A makeover is done: the safe reminds the player at home that there is more to save up for.</summary>
    public void SendReminder()
    {
        if (IsActive && CurrentGame.IsHomeChosen)
            SafeAnimationController.Send(MasterController.Instance.Flights.AnimationEndTargets.PlayButton!);
    }

    /// <summary>A full safe helps out when it holds what the player lacked.</summary>
    public bool TryOfferGems(int gemsRequired)
    {
        int max = Data.GetCurrentMax(Record);
        if (!IsActive || Record.PiggyBankTotalGemCount != max || max + CurrentGame.Player!.User.Gem < gemsRequired)
            return false;
        Record.WaitingPiggyBankGems = 0;
        SaveBoard();
        if (!CurrentGame.IsHomeChosen)
            return false;
        PopupManager.Open<SafePopup>(popup => popup.Initialize(), byItself: true);
        return true;
    }

    /// <summary>The gems are gone, except for those that had found no room any more.</summary>
    internal void ResetSafe()
    {
        int overflow = Record.NextLevelPiggyBankGems;
        Record.Reset();
        if (overflow > 0)
            Record.AddGems(Data, overflow, HasCountdown);
        Record.NextLevelPiggyBankGems = 0;
        SaveBoard();
    }
}
