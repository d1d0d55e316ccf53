namespace RibbonRoom;

/// <summary>Where a card out of a pack comes to lie.</summary>
/// <param name="Row">Counted from the top.</param>
/// <param name="Fan">Degrees in the fan that the cards of a row form on their way.</param>
public readonly record struct CardPlace(int Row, Vector2 Position, float Scale, float Tilt, float Fan);

/// <summary>Lays the cards of a pack in rows, and times their throw.</summary>
public static class CardLayout
{
    public const float RiseSeconds = 0.3f,
        SettleSeconds = 0.34f,
        RowGap = 0.14f;
    private const float Pitch = 330,
        RowPitch = 436,
        FanDegrees = 11,
        Middle = 150;

    public static float ThrowSeconds(int count) => RiseSeconds + SettleSeconds + RowGap * (RowsOf(count).Length - 1);

    public static List<CardPlace> For(int count)
    {
        int[] rows = RowsOf(count);
        float scale = (rows.Max(), rows.Length) switch
        {
            (1, _) => 1.8f,
            (2, _) => 1.45f,
            (_, <= 2) => 1.1f,
            _ => 0.98f,
        };
        List<CardPlace> places = [];
        foreach (var (row, inRow) in rows.Index())
            for (int i = 0; i < inRow; i++)
            {
                float across = i - (inRow - 1) / 2f,
                    down = row - (rows.Length - 1) / 2f;
                var position = new Vector2(across * Pitch * scale, Middle - down * RowPitch * scale);
                places.Add(new(row, position, scale, -across * 1.6f, across * FanDegrees));
            }
        return places;
    }

    private static int[] RowsOf(int count) =>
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
