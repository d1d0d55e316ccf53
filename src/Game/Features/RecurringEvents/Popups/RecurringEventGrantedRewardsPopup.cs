/*
 * Lists rewards that have already been granted at an event's end and flies them to their counters
 * on closing. Open is the way in: it passes a callback that runs the private Initialize, which
 * stores the rewards, applies the event's theme and creates one GrantedRewardView per reward.
 */
namespace RibbonRoom;

/// <summary>Lists the rewards that were granted at the end of an event.</summary>
public class RecurringEventGrantedRewardsPopup : BasePopup
{
    public Picture ScenePicture = null!;
    public Figure HostFigure = null!;
    public Label ExplanationText = null!;
    public Node RewardsParent = null!;

    /// <summary>
    /// Stays empty until Initialize has run, so the name can be asked for earlier without a null.
    /// </summary>
    private string _nameForAnalytics = "";
    private GrantedRewards _grantedRewards = null!;

    public override string GetNameForAnalytics() => _nameForAnalytics;

    public static void Open(
        RecurringEventHandlerBase handler,
        GrantedRewards grantedRewards,
        string explanation,
        string nameForAnalytics
    ) =>
        PopupManager.Open<RecurringEventGrantedRewardsPopup>(popup =>
            popup.Initialize(handler, grantedRewards, explanation, nameForAnalytics)
        );

    private void Initialize(RecurringEventHandlerBase handler, GrantedRewards grantedRewards, string explanation, string nameForAnalytics)
    {
        _nameForAnalytics = nameForAnalytics;
        _grantedRewards = grantedRewards;
        var theme = handler.Content.Look;
        // A theme without a scene leaves the picture that the prefab already has.
        ScenePicture.Sprite = theme.Scene ?? ScenePicture.Sprite;
        // An empty host name hides the figure's node.
        HostFigure.Node.SetActive(theme.Host != "");
        theme.ShowHost(HostFigure);
        TitleText?.Text = handler.GetEventText("key_main_popup_title");
        ExplanationText.Text = explanation;
        foreach (var reward in grantedRewards.Rewards)
            ViewFactory.Create<GrantedRewardView>(nameof(GrantedRewardView), RewardsParent).ShowReward(reward);
    }

    public override void OnCloseClicked()
    {
        // The end popup opens when all rewards have landed.
        Close();
        _grantedRewards.FlyToCounters();
    }
}

/// <summary>One reward in the list.</summary>
public class GrantedRewardView : Component
{
    public Picture RewardPicture = null!;
    public Label CountText = null!;

    /// <summary>
    /// Copies the picture and the ready-made amount text, so any formatting of the number has to
    /// happen in the RewardEntry.
    /// </summary>
    public void ShowReward(RewardEntry reward)
    {
        RewardPicture.Sprite = reward.Sprite;
        CountText.Text = reward.AmountText;
    }
}
