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

    internal override int? Look(in DrawState state, out SKRect reach)
    {
        reach = default;
        foreach (var particle in _live)
        {
            var half = particle.Size * SizeOverLife.At(particle.Age / particle.Lifetime) * 0.71f;
            var at = PlaceOf(particle);
            var around = new SKRect(at.X - half, -at.Y - half, at.X + half, -at.Y + half);
            reach = reach.IsEmpty ? around : SKRect.Union(reach, around);
            ImageOf(Sprites[particle.Sprite], state);
        }
        return _live.Count == 0 ? 0 : HashCode.Combine(_steps, Color);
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
            var share = particle.Age / particle.Lifetime;
            var at = PlaceOf(particle);
            var scale = particle.Size * SizeOverLife.At(share) / Math.Max(image.Width, image.Height);
            batch.Sources[i] = SKRect.Create(image.Width, image.Height);
            batch.Places[i] = SKRotationScaleMatrix.CreateDegrees(scale, -particle.Angle, at.X, -at.Y, image.Width / 2f, image.Height / 2f);
            batch.Tints[i++] = (particle.Color * Color).ToSkia(state.Alpha * AlphaOverLife.At(share));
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

    private Vector2 PlaceOf(in Particle particle) => particle.Position + (WorldSpace ? Node.ToLocal(particle.Origin) : Vector2.Zero);
}
