namespace RibbonRoom;

/// <summary>The demo store's sheet, on which the player takes a product or leaves it. It lies above the whole game.</summary>
public sealed class PaymentStoreDialog : Component
{
    private const float SlideSeconds = 0.28f;

    public Picture Scrim = null!;
    public Node Sheet = null!;
    public Label ProductName = null!,
        Price = null!;

    private Action<bool>? _answered;

    /// <param name="answered">Told once whether the player takes it. A sheet that goes away with its scene was refused.</param>
    public static void Ask(string name, string price, Action<bool> answered)
    {
        var sheet = Views.Create<PaymentStoreDialog>(nameof(PaymentStoreDialog), parent: null);
        (sheet._answered, sheet.ProductName.Text, sheet.Price.Text) = (answered, name, price);
        // It always answers, and its Escape must not leave the popup below, too.
        PopupManager.GetActivePopup<ShopLoadingPopup>()?.OfferWayOut(null);
        sheet.Slide(0, 1, sheet.Scrim.Alpha);
    }

    public void Take() => Close(isTaken: true);

    public void Leave() => Close(isTaken: false);

    protected override void Update()
    {
        if (Keyboard.WentDown(Key.Escape))
            Leave();
    }

    protected override void OnDestroy() => Close(isTaken: false);

    private Tween Slide(float from, float to, float dim)
    {
        Show(from);
        return Tween.Value(from, to, SlideSeconds, Show, Node).With(Ease.OutCubic);

        void Show(float share)
        {
            Scrim.Alpha = dim * share;
            Sheet.AnchoredPosition = new(0, (share - 1) * Sheet.Size.Y);
        }
    }

    private void Close(bool isTaken)
    {
        if (_answered is not { } answered)
            return;
        (_answered, Enabled) = (null, false);
        if (!Node.IsDestroyed)
        {
            Node.GetOrAdd<Group>().BlocksPointer = false;
            Slide(1, 0, Scrim.Alpha).OnComplete(Node.Destroy);
        }
        answered(isTaken);
    }
}
