namespace RibbonRoom;

/// <summary>An event whose points are paid at once, so that none fly out of a finished task.</summary>
public interface ICollectableCurrencyHandler
{
    void CollectableCollect(int amount, string trigger);

    /// <summary>The icon may show what was collected.</summary>
    void CurrencyCollectVisualUpdate();
}

/// <summary>An event whose points are the coins that the player gains.</summary>
public interface ICoinCurrencyHandler : ICollectableCurrencyHandler;

/// <summary>An event with a currency of its own, which can also be bought.</summary>
public interface IEventCurrencyHandler
{
    int GetEventCurrencyAmount();

    void IncreaseEventCurrency(int currencyAmount, string trigger);

    bool HaveEventCurrency();

    Sprite? GetEventCurrencySprite();
}

/// <summary>An event whose currency items fly to its icon when they are cashed in.</summary>
public interface IBoardItemAnimationHandler
{
    /// <summary>The view of the <see cref="CurrencyAnimatedController"/>.</summary>
    string GetCurrencyControllerPrefab();
}

/// <summary>An event with a picture for each step.</summary>
public interface IStepImagesForRewardsHandler
{
    Sprite? GetStepSpriteFromRewardID(int id);
}

/// <summary>An event whose strip icon is a figure, with a skin for each step.</summary>
public interface IFigureBoardIconHandler
{
    /// <summary>The name of the figure.</summary>
    string GetBoardIconFigureAnimationData();

    string GetCurrentFigureSkinName();
}

/// <summary>An event whose icon reacts to what hits it.</summary>
public interface IHasImpactfulBoardIconHandler
{
    /// <summary>-1 for an item level that shakes nothing.</summary>
    int GetParticleImpactLevel(int level);

    string? GetParticleImpactAnimationName(int animationImpactLevel);

    /// <summary>The effect of a hit on the icon of a step.</summary>
    string GetImpactParticle(int rewardId);

    /// <summary>The effect with which the step becomes claimable.</summary>
    string GetRewardClaimableParticle();
}

/// <summary>When an event's offer may come.</summary>
public enum SpecialOfferTriggerType
{
    MainPopupClose,
    EventCurrencyButton,
    NoCurrencyTriggerAuto,
    NoCurrencyTriggerTap,
}

/// <summary>Sells things for events.</summary>
public interface IRecurringEventOfferHandler
{
    void Offer(RecurringEventHandlerBase recurringEvent, SpecialOfferTriggerType trigger);

    /// <summary>An offer runs that the event's popup may show a button for.</summary>
    bool HasOffer(RecurringEventHandlerBase recurringEvent) => false;
}
