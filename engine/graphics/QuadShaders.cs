namespace Tidewarden.Engine;

/// <summary>One shader for each mix of effects, so that plain quads, nearly all, pay for none.</summary>
internal static class QuadShaders
{
    private const string Vertex = """
        layout(location = 0) in vec3 position;
        layout(location = 1) in vec2 uv;
        layout(location = 2) in vec4 color;
        uniform mat4 viewProjection;
        out vec2 at;
        out vec4 tint;
        #ifdef SHAPE
        uniform mat4 worldToShape;
        out vec2 inShape;
        #endif
        void main()
        {
            at = uv;
            tint = color;
        #ifdef SHAPE
            inShape = (worldToShape * vec4(position, 1.0)).xy;
        #endif
            gl_Position = viewProjection * vec4(position, 1.0);
        }
        """;

    private const string Fragment = """
        uniform sampler2D picture;
        in vec2 at;
        in vec4 tint;
        out vec4 result;
        #ifdef SHAPE
        in vec2 inShape;
        uniform vec2 halfSize;
        uniform vec2 radii;
        uniform float softness;
        uniform float side;
        #endif
        void main()
        {
            // The bias keeps to the larger of two mipmap levels a little longer, which looks sharper.
            result = texture(picture, at, -0.4) * tint;
        #ifdef GREY
            result.rgb = dot(result.rgb, vec3(0.30, 0.59, 0.11)) * vec3(0.85, 0.86, 0.81) + result.a * vec3(0.07, 0.11, 0.19);
        #endif
        #ifdef SHAPE
            vec2 corner = (abs(inShape) - halfSize + radii) / radii;
            float outside = (length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - 1.0) * min(radii.x, radii.y);
            result *= clamp(0.5 - side * outside / max(fwidth(outside), softness), 0.0, 1.0);
        #endif
        }
        """;

    private static readonly Shader[] Mixes = [.. new[] { "", "#define GREY\n", "#define SHAPE\n", "#define GREY\n#define SHAPE\n" }
        .Select(defines => new Shader($"#version 330\n{defines}{Vertex}", $"#version 330\n{defines}{Fragment}"))];

    public static void Use(in PaintStyle style, in Matrix4x4 viewProjection)
    {
        Shader shader = Mixes[(style.Grey ? 1 : 0) + (style.Shape is null ? 0 : 2)];
        shader.Use();
        shader.Set("viewProjection", viewProjection);
        if (style.Shape is not { } mask) return;

        Box area = mask.Area;
        Matrix4x4.Invert(Matrix4x4.CreateTranslation(area.Center.WithZ()) * mask.Node.LocalToWorld, out Matrix4x4 worldToShape);
        shader.Set("worldToShape", worldToShape);
        shader.Set("halfSize", area.Size / 2);
        shader.Set("radii", mask.Radii);
        shader.Set("softness", MathF.Max(mask.Softness, 1e-3f));
        shader.Set("side", mask.Inverted ? -1 : 1);
    }
}
