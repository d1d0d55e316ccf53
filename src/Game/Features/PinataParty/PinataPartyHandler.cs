namespace RibbonRoom;

/// <summary>Every claimed step is a pinata to smash.</summary>
public class PinataPartyHandler(BoardEntity boardEntity, RecurringEventConfigItem config)
    : BoardCurrencyEventHandler<PinataPartyContent>(boardEntity, config),
        IHasImpactfulBoardIconHandler,
        IFigureBoardIconHandler,
        IStepImagesForRewardsHandler
{
    public string GetBoardIconFigureAnimationData() => Content.Pinata;

    public string GetCurrentFigureSkinName() => SkinOf(CurrentRewardData!);

    public Sprite? GetStepSpriteFromRewardID(int id) => Content.StepImages.ElementAtOrDefault(id - 1);

    public int GetParticleImpactLevel(int level) =>
        Content.ImpactByLevel.Count == 0 ? -1 : Math.Min(level, Content.ImpactByLevel.Count) - 1;

    public string? GetParticleImpactAnimationName(int animationImpactLevel) =>
        Content.ImpactByLevel.ElementAtOrDefault(animationImpactLevel);

    public string GetImpactParticle(int rewardId) => Content.ImpactParticle;

    public string GetRewardClaimableParticle() => Content.ClaimableParticle;

    protected override void ShowRewardsArea(RecurringRewardData step, GrantedRewards payment)
    {
        var reward = new UniqueReward(
            Content.Pinata,
            SkinOf(step),
            Content.Bursts.ElementAtOrDefault(step.Id - 1) ?? Content.Bursts[^1],
            Text("key_reward_get"),
            () => payment.Show(new() { Ribbon = HeaderAnimationType.Pink }, landed: OnRewardsLanded)
        );
        PopupManager.Open<RecurringEventUniqueRewardPopup>(
            popup => popup.Initialize(reward),
            RecurringEventContent.Shared.UniqueRewardsArea
        );
    }

    private static string SkinOf(RecurringRewardData step) => $"{step.Id}";
}

/// <summary>What the party is made of.</summary>
public class PinataPartyContent : RecurringEventContentBase
{
    /// <summary>The figure, with a skin for each step.</summary>
    [ContentReference(ContentReferenceKind.Figure)]
    public string Pinata = "";

    public List<Sprite> StepImages = [];

    /// <summary>How the pinata shakes when an item of level 1, 2, … hits it.</summary>
    public List<string> ImpactByLevel = [];

    [ContentReference(ContentReferenceKind.View)]
    public string ImpactParticle = "";

    [ContentReference(ContentReferenceKind.View)]
    public string ClaimableParticle = "";

    /// <summary>What bursts out of each pinata.</summary>
    [ContentReference(ContentReferenceKind.View)]
    public List<string> Bursts = [];
}
