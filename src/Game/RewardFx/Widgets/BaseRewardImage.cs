namespace VevazAzovaz.RewardFx;

/// <summary>One reward as popups and lists show it: its picture, its amount and, when there is more to know, a bubble on tap.</summary>
public partial class BaseRewardImage : BaseSubscriber
{
    /// <summary>The width of a widget whose info icon has its authored size.</summary>
    private const float ScaleDivision = 150;

    /// <summary>What a widget shows, and how.</summary>
    public struct UIInfo
    {
        public IReward? Reward;
        public Sprite? SpriteAsset;
        public string? AmountString;
        public ICustomRewardInfo? CustomRewardInfo;

        /// <summary>Write the reward's own amount, unless <see cref="AmountString"/> already begins with an "x".</summary>
        public bool UseForceXAmount;

        /// <summary>Move the widget to <see cref="TargetAnchorPos"/>.</summary>
        public bool IsPreventPosUpdate;
        public Vector2 TargetAnchorPos;
        public bool CloseText;
        public int Amount;
        public bool DisableInfoButton;

        /// <summary>Leave the info icon where and as large as it was authored.</summary>
        public bool DisableInfoButtonPositionSet;

        /// <summary>As the bubble of a chest lists it.</summary>
        public static UIInfo Of(IReward reward) =>
            reward.Read() is [var prize, ..] ? new() { SpriteAsset = prize.Picture, AmountString = prize.Caption } : default;
    }

    public Button? ClickButton;
    public Node? InfoImageObject;
    public Picture RewardImage = null!;
    public Label AmountText = null!;
    public BaseRewardImageInfo InfoController = null!;

    public UIInfo UiInfo { get; private set; }

    public GameRewardType CurrentRewardType => UiInfo.Reward?.RewardType ?? GameRewardType.None;

    /// <summary>A thing with its amount, and nothing more to tell.</summary>
    public void Show(Prize? prize) =>
        Init(
            new()
            {
                SpriteAsset = prize?.Picture,
                AmountString = prize?.Caption,
                DisableInfoButton = true,
            }
        );

    public void Init(UIInfo uiInfo)
    {
        UiInfo = uiInfo;
        RewardImage.Sprite = uiInfo.SpriteAsset;
        AmountText.Node.SetActive(!uiInfo.CloseText);
        if (!uiInfo.CloseText)
        {
            bool counted = CurrentRewardType is GameRewardType.Item or GameRewardType.Booster or GameRewardType.RecurringEventCurrency;
            bool asGiven = !uiInfo.UseForceXAmount || StartsWithX(uiInfo.AmountString);
            SetAmount(asGiven ? uiInfo.AmountString ?? "" : $"{(counted ? "x" : "")}{RewardDataExtension.GetAmount(uiInfo.Reward)}");
        }

        if (uiInfo.IsPreventPosUpdate)
            Node.AnchoredPosition = uiInfo.TargetAnchorPos;
        SetUpInfo();
    }

    public void SetForceAmountTextWithAmount()
    {
        string text = RewardDataExtension.GetAmountString(UiInfo.Reward, UiInfo.Amount);
        bool forced = UiInfo.UseForceXAmount && !StartsWithX(text) && CurrentRewardType is GameRewardType.Item or GameRewardType.Booster;
        SetAmount(forced ? $"x{UiInfo.Amount}" : text);
    }

    public void CloseAmountText() => AmountText.Node.SetActive(false);

    public void CloseInfo() => InfoImageObject?.SetActive(false);

    protected override void OnCreate()
    {
        base.OnCreate();
        ClickButton?.Clicked += ClickButtonAction;
    }

    private static bool StartsWithX(string? text) => text is ['x' or 'X', ..];

    private void SetAmount(string text)
    {
        AmountText.Text = text;
        bool centred =
            CurrentRewardType is GameRewardType.None or GameRewardType.Collectable
            || RewardDataExtension.IsRandomRangeQuantity(UiInfo.Reward!);
        AmountText.Align = centred ? Align.Center : Align.Right;
    }

    private void SetUpInfo()
    {
        InfoController.Initialize(this, UiInfo.CustomRewardInfo);
        ClickButton?.Enabled = UiInfo is { CustomRewardInfo: not null, DisableInfoButton: false };
        CloseInfo();
        if (UiInfo is { CustomRewardInfo.OpenInfoIcon: true, DisableInfoButton: false })
            PlaceInfoIcon().Forget();
    }

    private async Task PlaceInfoIcon()
    {
        // A layout gives the widget its width only at the end of the frame.
        await Async.NextFrame(Life);
        if (InfoImageObject is not { } icon || UiInfo is not { CustomRewardInfo.OpenInfoIcon: true, DisableInfoButton: false })
            return;
        icon.SetActive(true);
        if (UiInfo.DisableInfoButtonPositionSet)
            return;
        icon.SetScale(Node.Size.X / ScaleDivision);
        icon.AnchoredPosition = new Vector2(-0.15f, -0.01f) * Node.Size.X;
    }

    private void ClickButtonAction()
    {
        if (!IsTutorialActive())
            InfoController.OnClicked();
    }
}
