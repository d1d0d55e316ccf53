namespace RibbonRoom;

/// <summary>Where a card from a pack lands, and how it is turned.</summary>
/// <param name="Row">The row, counted from the top.</param>
/// <param name="FanDegrees">The angle of the card on its way, when the cards of a row form a fan.</param>
public readonly record struct CardPlacement(int Row, Vector2 Position, float Scale, float TiltDegrees, float FanDegrees);

/// <summary>Arranges the cards of a pack in rows, and defines the timing of their animation.</summary>
public static class CardLayout
{
    public const float RisingSeconds = 0.3f,
        LandingSeconds = 0.34f,
        RowDelaySeconds = 0.14f;
    private const float CardSpacing = 330,
        RowSpacing = 436,
        FanDegreesPerCard = 11,
        CenterY = 150;

    public static float GetDealingSeconds(int cardCount) =>
        RisingSeconds + LandingSeconds + RowDelaySeconds * (GetRowSizes(cardCount).Length - 1);

    public static List<CardPlacement> GetPlacements(int cardCount)
    {
        int[] rows = GetRowSizes(cardCount);
        float scale = (rows.Max(), rows.Length) switch
        {
            (1, _) => 1.8f,
            (2, _) => 1.45f,
            (_, <= 2) => 1.1f,
            _ => 0.98f,
        };
        List<CardPlacement> places = [];
        foreach (var (row, inRow) in rows.Index())
            for (int i = 0; i < inRow; i++)
            {
                float across = i - (inRow - 1) / 2f,
                    down = row - (rows.Length - 1) / 2f;
                var position = new Vector2(across * CardSpacing * scale, CenterY - down * RowSpacing * scale);
                places.Add(new(row, position, scale, -across * 1.6f, across * FanDegreesPerCard));
            }
        return places;
    }

    private static int[] GetRowSizes(int count) =>
        count switch
        {
            <= 3 => [count],
            4 => [2, 2],
            5 => [3, 2],
            6 => [3, 3],
            7 => [2, 3, 2],
            8 => [3, 2, 3],
            _ => [3, 3, .. Enumerable.Repeat(3, (count - 7) / 3), (count - 7) % 3 + 1],
        };
}
