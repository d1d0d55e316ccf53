/*
 * Runs the pinata event on top of the shared recurring-event handler, taking its art and effect
 * names from PinataPartyContent. The step's Id picks the pinata skin and the burst, so content
 * lists must follow step order. An item hit goes through GetItemHitStrength, whose index then
 * selects the clip.
 */
namespace RibbonRoom;

/// <summary>An event with a pinata for each step. The pinata bursts when the player claims the step.</summary>
public class PinataPartyHandler(PlayerSave playerSave, RecurringEventMainConfig config)
    : RecurringEventHandlerWithItemsFromTasks<PinataPartyContent>(playerSave, config),
        IEventWithIconReactingToItems,
        IEventWithAnimatedIcon,
        IEventWithStepSprites
{
    public string GetIconArtName() => Content.Pinata;

    public string GetIconSkinName() => GetPinataSkinName(Progress.CurrentStep!);

    /// <summary>
    /// Steps count from 1 and the list from 0, so step 1 shows StepImages[0]; a step without an
    /// image gives null.
    /// </summary>
    public Sprite? FindStepSprite(int stepNumber) => Content.StepImages.ElementAtOrDefault(stepNumber - 1);

    /// <summary>
    /// Turns an item level into an index, capped at the last clip: with three clips, level 2 gives
    /// 1 and level 7 gives 2. Without clips it gives -1, for which FindIconClipNameForItemHit
    /// returns null.
    /// </summary>
    public int GetItemHitStrength(int itemLevel) =>
        Content.ImpactByLevel.Count == 0 ? -1 : Math.Min(itemLevel, Content.ImpactByLevel.Count) - 1;

    public string? FindIconClipNameForItemHit(int hitStrength) => Content.ImpactByLevel.ElementAtOrDefault(hitStrength);

    public string GetItemHitEffectName(int stepNumber) => Content.ImpactParticle;

    public string GetClaimableStepEffectName() => Content.ClaimableParticle;

    protected override void ShowClaimedStepRewards(RecurringEventStepData step, GrantedRewards grantedRewards)
    {
        // Steps past the end of Bursts reuse its last effect: with three bursts, step 5 takes the
        // third. The rewards are already granted here; ShowRewards only displays them.
        var reward = new UniqueRewardPopupOptions(
            RewardArtName: Content.Pinata,
            SkinName: GetPinataSkinName(step),
            BurstEffectName: Content.Bursts.ElementAtOrDefault(step.Id - 1) ?? Content.Bursts[^1],
            ButtonText: GetEventText("key_reward_get"),
            ShowRewards: () => grantedRewards.ShowThenFly(new() { RibbonColor = RibbonColor.Pink }, onAllLanded: OnRewardsLanded)
        );
        PopupManager.Open<RecurringEventUniqueRewardPopup>(
            popup => popup.Initialize(reward),
            RecurringEventContentReader.SharedConfig.UniqueRewardsArea
        );
    }

    private static string GetPinataSkinName(RecurringEventStepData step) => $"{step.Id}";
}

public class PinataPartyContent : RecurringEventContentBase
{
    /// <summary>The figure of the pinata, with a skin for each step.</summary>
    [ContentReference(ContentReferenceKind.Figure)]
    public string Pinata = "";

    public List<Sprite> StepImages = [];

    /// <summary>The animation clips for hits by items of level 1, 2, and so on.</summary>
    public List<string> ImpactByLevel = [];

    [ContentReference(ContentReferenceKind.View)]
    public string ImpactParticle = "";

    [ContentReference(ContentReferenceKind.View)]
    public string ClaimableParticle = "";

    /// <summary>The effect that each pinata bursts into.</summary>
    [ContentReference(ContentReferenceKind.View)]
    public List<string> Bursts = [];
}
