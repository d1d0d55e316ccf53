using SkiaSharp;

namespace Engine;

public sealed partial class Particles
{
    private static readonly SKPaint Paint = new();

    // An atlas call takes whole arrays, so there is a set for each count.
    private static readonly (SKRect[] Sources, SKRotationScaleMatrix[] Places, SKColor[] Tints)[] Batches = new (
        SKRect[],
        SKRotationScaleMatrix[],
        SKColor[]
    )[Most + 1];

    internal override Rect Bounds =>
        Node.Rect.Grown(Radius.Max + ParticleSize.Max * 4 + (Speed.Max + Math.Abs(Gravity) * Lifetime.Max) * Lifetime.Max);

    internal override void Describe(in DrawState state, Look look)
    {
        foreach (var particle in _live)
        {
            var sight = SightOf(particle, state);
            var half = sight.Size * 0.71f;
            ImageOf(Sprites[particle.Sprite], state);
            look.Add(
                HashCode.Combine(sight, particle.Sprite),
                new SKRect(sight.At.X - half, sight.At.Y - half, sight.At.X + half, sight.At.Y + half)
            );
        }
    }

    internal override void Draw(SKCanvas canvas, in DrawState state)
    {
        Paint.BlendMode = Additive ? SKBlendMode.Plus : SKBlendMode.SrcOver;
        for (var kind = 0; kind < Sprites.Length; kind++)
        {
            var count = 0;
            foreach (var particle in _live)
                if (particle.Sprite == kind)
                    count++;
            if (count > 0)
                DrawKind(canvas, state, kind, count);
        }
    }

    private void DrawKind(SKCanvas canvas, in DrawState state, int kind, int count)
    {
        ref var batch = ref Batches[count];
        if (batch.Sources is null)
            batch = (new SKRect[count], new SKRotationScaleMatrix[count], new SKColor[count]);

        var sprite = Sprites[kind];
        var image = ImageOf(sprite, state);
        var i = 0;
        foreach (var particle in _live)
        {
            if (particle.Sprite != kind)
                continue;
            var sight = SightOf(particle, state);
            var scale = sight.Size / Math.Max(image.Width, image.Height);
            batch.Sources[i] = SKRect.Create(image.Width, image.Height);
            batch.Places[i] = SKRotationScaleMatrix.CreateDegrees(
                scale,
                sight.Angle,
                sight.At.X,
                sight.At.Y,
                image.Width / 2f,
                image.Height / 2f
            );
            batch.Tints[i++] = sight.Tint.ToSkia(state.Alpha);
        }
        canvas.DrawAtlas(
            image,
            batch.Sources,
            batch.Places,
            batch.Tints,
            SKBlendMode.Modulate,
            Sprite.SamplingFor(image.Width, ParticleSize.Max * state.PixelsPerUnit),
            Paint
        );
    }

    private SKImage ImageOf(Sprite sprite, in DrawState state) =>
        sprite.Image(ParticleSize.Max * state.PixelsPerUnit / sprite.Points.X, state.PixelsPerScreenUnit * Screen.UnitsPerPoint);

    // Drifting motes change by less than anyone can see in most frames, and those need not be drawn.
    private Sight SightOf(in Particle particle, in DrawState state)
    {
        static float Rounded(float value, float step) => MathF.Round(value / step) * step;

        var step = 0.25f / state.PixelsPerUnit;
        var share = particle.Age / particle.Lifetime;
        var at = particle.Position + (WorldSpace ? Node.ToLocal(particle.Origin) : Vector2.Zero);
        // Never 0: on the CPU an atlas ends at a picture without size, and all after it would be missing.
        var size = MathF.Max(step, Rounded(particle.Size * SizeOverLife.At(share), step));
        var tint = particle.Color * Color;
        return new Sight(
            new Vector2(Rounded(at.X, step), Rounded(-at.Y, step)),
            size,
            Rounded(-particle.Angle, 2),
            tint.WithAlpha(Rounded(tint.A * AlphaOverLife.At(share), 1 / 48f))
        );
    }

    private readonly record struct Sight(Vector2 At, float Size, float Angle, Color Tint);
}
