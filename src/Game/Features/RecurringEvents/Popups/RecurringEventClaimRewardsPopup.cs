namespace RibbonRoom;

/// <summary>Lists what was paid as an event ended, and leads to its farewell. It pays nothing itself.</summary>
public class RecurringEventClaimRewardsPopup : BasePopup
{
    public Picture Scene = null!;
    public Figure Host = null!;
    public Label ExplainText = null!;
    public Node RewardParent = null!;

    private RecurringEventHandlerBase? _handler;
    private GrantedRewards _settled = null!;

    public override string GetName() => _handler?.ClaimableRewardsName ?? "";

    public void Initialize(RecurringEventHandlerBase handler, GrantedRewards settled)
    {
        (_handler, _settled) = (handler, settled);
        var look = handler.Content.Look;
        Scene.Sprite = look.Scene ?? Scene.Sprite;
        Host.Node.SetActive(look.Host != "");
        look.ShowHost(Host);
        TitleText?.Text = handler.Text("key_main_popup_title");
        ExplainText.Text = handler.ClaimableRewardsText;
        foreach (var reward in settled.Prizes)
            Views.Create<RecurringEventClaimItem>(nameof(RecurringEventClaimItem), RewardParent).Show(reward);
    }

    public override void ClosePopupClick()
    {
        // The farewell follows when all has landed.
        Close();
        _settled.Fly();
    }
}

/// <summary>One reward of the list.</summary>
public class RecurringEventClaimItem : Component
{
    public Picture Picture = null!;
    public Label CountText = null!;

    public void Show(RewardEntry prize) => (Picture.Sprite, CountText.Text) = (prize.Picture, prize.Caption);
}
